/*
 * Sails three autopilot races on open water for each class and wind speed, and prints the speeds
 * reached beside those the polar allows.
 */
import { Race } from '../src/race/sim/race.ts';
import { openWater } from '../src/race/sim/watermap.ts';
import { CLASSES } from '../src/race/sim/classes.ts';
import { bestVmg, polarSpeed } from '../src/race/sim/physics.ts';
for (const cls of Object.keys(CLASSES)) for (const kn of [5,10,16,22,30]) {
  const c=(CLASSES as any)[cls];
  let vm=0, minT=[1e9,1e9,1e9,1e9], hop=0;
  for (const seed of [1,2,3]) {
    const r = new Race({venue:'garda',map:openWater(900),cls,seed,windParams:`300,${kn},g,x`,nAI:9,level:'hard',autopilot:'hard',fmt:'full',laps:1});
    const last=new Map<string,any>();
    for(let i=0;i<60*700 && r.boats.some(b=>b.p.finished===null);i++){ r.step();
      // One step's move times 60 gives metres a second; a move of 40 m or more in a step is left
      // out.
      for(const b of r.boats){ vm=Math.max(vm,b.st.v); const l=last.get(b.id); if(l){const d=Math.hypot(b.st.x-l.x,b.st.z-l.z)*60; if(d<40*60) hop=Math.max(hop,d);} last.set(b.id,{x:b.st.x,z:b.st.z}); } }
    // Seconds per metre for each leg, so the smallest is the fastest and 1/m turns it back into
    // speed.
    for(const b of r.boats) b.p.splits.forEach((s,i)=>{ if(i) minT[i]=Math.min(minT[i]!, (s-b.p.splits[i-1]!)/r.course.len[i]!)});
  }
  // Knots to metres a second: 10 becomes 5.14.
  const tws=kn*0.514444; let top=0; for(let a=30;a<=180;a+=5) top=Math.max(top,polarSpeed(c,a,tws)); const v=bestVmg(c,tws) as any;
  console.log(cls,kn,'v',vm.toFixed(1),'hop m/s',hop.toFixed(1),'polar top',top.toFixed(1),'vmg',v.up.vmg?.toFixed(2),v.down.vmg?.toFixed(2),'speeds made good',minT.map(m=>(1/m).toFixed(2)).join(' '));
}
