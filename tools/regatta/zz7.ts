/*
 * Sails six seeds for each class and prints every foul under the mark rule, with the boat's recent
 * positions, its leg and the mark nearest to it.
 */
import { startRace } from './sail';
for (const cls of (process.argv[4]??'optimist').split(',') as any[]) for (const seed of [1,2,3,4,5,6]) {
 const race = startRace({seed,cls,venue:'trakai',wind:+process.argv[2]!,level:process.argv[3] as any,fmt:'full'})!;
 const hist=new Map<string,any[]>();
 while (race.t<1200 && race.boats.some(b=>b.p.finished===null)) {
  race.step();
  // Keeps the last eight positions of each boat, one per 120 steps, as across,up the course; !
  // marks those taken before avoidUntil.
  if (race.n%120===0) for (const b of race.boats) { const {u,c,origin}=race.course; const h=hist.get(b.id)??[]; h.push(`${((b.st.x-origin.x)*c[0]+(b.st.z-origin.z)*c[1]).toFixed(0)},${((b.st.x-origin.x)*u[0]+(b.st.z-origin.z)*u[1]).toFixed(0)}${race.t<b.ai!.avoidUntil?'!':''}`); if(h.length>8)h.shift(); hist.set(b.id,h);}
  for (const e of race.drain()) if (e.kind==='foul' && e.rule==='mark') {
    const b = race.boats.find(b=>b.id===e.id)!; 
    // Sorted by distance, so the first entry is the nearest mark.
    const near=race.markList().map(m=>[m.id,Math.hypot(m.x-b.st.x,m.z-b.st.z)] as const).sort((a,b)=>a[1]-b[1])[0]!;
    console.log(cls,seed,e.t.toFixed(0),e.id,'leg',b.p.leg,near[0],'half',race.course.lineM/2, hist.get(b.id)!.join(' '), 'twa',b.st.twa.toFixed(0),'want',(((b.st.twd-(b.ai!.hd??0)+540)%360)-180).toFixed(0));
  }
 }
}
