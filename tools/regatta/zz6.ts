/*
 * Sails six seeds for each class, sorts the fouls by place, rule and circumstances, and prints the
 * thirty most frequent kinds as a mean per race.
 */
import { startRace } from './sail';
const tally: Record<string, number> = {}; let n=0;
const add=(k:string)=>{tally[k]=(tally[k]??0)+1};
for (const cls of (process.argv[4]??'optimist,ilca,platu').split(',') as any[]) for (const seed of [1,2,3,4,5,6]) {
 const race = startRace({seed,cls,venue:'trakai',wind:+process.argv[2]!,level:process.argv[3] as any,fmt:'full'})!;
 n++;
 while (race.t<1200 && race.boats.some(b=>b.p.finished===null)) {
  race.step();
  for (const e of race.drain()) if (e.kind==='foul') {
    const b = race.boats.find(b=>b.id===e.id)!; const v = race.boats.find(b=>b.id===e.victim);
    const dW = Math.hypot(b.st.x-race.course.marks.W!.x,b.st.z-race.course.marks.W!.z)<30+3*race.cls.length;
    // Time is asked before place, so a foul at t = 5 beside mark W counts as start and not as
    // nearW.
    const where = e.t<0?'prestart':e.t<10?'start':dW?'nearW':'leg'+b.p.leg;
    // One foul raises several counters, so the printed figures overlap and do not add up to the
    // number of fouls.
    add(where); add('   '+e.rule); if(v?.pen) add('  victim turning'); if (v && v.p.leg!==b.p.leg) add('  other leg'); add(where+' '+e.rule); if(v?.p.finished) add('  victim finished');
  }
 }
}
console.log(n, Object.entries(tally).sort((a,b)=>b[1]-a[1]).slice(0,30).map(([k,v])=>k+' '+(v/n).toFixed(1)).join('\n'));
