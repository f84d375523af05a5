/*
 * Sails one race given on the command line and logs a single boat: its events as they happen, and
 * from t0 to t1 a line of its state at every 60 * every steps.
 */
import { startRace } from './sail';
const [cls,venue,wind,level,seed,id,t0,t1,every]=process.argv.slice(2);
const race = startRace({seed:+seed!,cls:cls as any,venue:venue as any,wind:+wind!,level:level as any,fmt:'full'})!;
const b = race.boats.find(b=>b.id===id)!;
const f=(n:number|undefined,d=0)=>n===undefined?'-':n.toFixed(d).padStart(5);
while (race.t<+t1!) {
  race.step();
  for (const e of race.drain()) if (e.id===id) console.log('   ***',e.t.toFixed(1),e.kind,e.rule??'',e.victim??'',e.lvl??'');
  if (race.t<+t0! || race.n%(60*+every!)) continue;
  const {st,ai,p,pen}=b; const {u,c,origin}=race.course;
  // The values after al and ac are the boat's offset from the course origin along u and c. For
  // want, the angle is wrapped to -180..180: twd 10 and hd 350 give 200 - 180 = 20.
  console.log(f(race.t,1),ai!.mode.padEnd(5),'leg',p.leg,'al',f((st.x-origin.x)*u[0]+(st.z-origin.z)*u[1]),'ac',f((st.x-origin.x)*c[0]+(st.z-origin.z)*c[1]),'twa',f(st.twa),'want',f(((st.twd-(ai!.hd??0)+540)%360)-180),'v',f(st.v,2),'tws',f(st.tws,1),'heel',f(st.heel),'rud',f(st.rudder,2),'sheet',f(st.sheet,2),'hike',f(st.hike,2),'stam',f(st.stamina,2),'dep',f(st.depower,1),'water',f(st.water,2),st.capsized?'CAPS':'',st.irons?'IRONS':'',st.grounded?'GROUND':'',ai!.unstick?'unst':'',ai!.build?'build':'',pen?'PEN'+f(pen.turned)+(ai!.penHold?'hold':''):'',race.t<ai!.avoidUntil?'avoid '+f(((st.twd-(ai!.avoidHd??0)+540)%360)-180):'','sh',f(b.shadow,2));
}
