/*
 * Sails four seeds for each class and prints where a boat was and what it was doing when a
 * watchdog event reached the wanted level, 1 unless given. Wind and level come first on the
 * command line, then the classes.
 */
import { startRace } from './sail';
const wind=+process.argv[2]!, level=process.argv[3] as any;
const tally: Record<string, number> = {};
for (const cls of (process.argv[4]??'optimist,ilca,platu').split(',') as any[]) for (const seed of [1,2,3,4]) {
 const race = startRace({seed,cls,venue:'trakai',wind,level,fmt:'full'})!;
 while (race.t<1800 && race.boats.some(b=>b.p.finished===null)) {
  race.step();
  for (const e of race.drain()) if (e.kind==='watchdog') {
    const b = race.boats.find(b=>b.id===e.id)!; 
    const {u,c,origin}=race.course;
    // Offsets from the course origin along u and c, so al can be read against the leg length
    // printed beside it.
    const al=(b.st.x-origin.x)*u[0]+(b.st.z-origin.z)*u[1], ac=(b.st.x-origin.x)*c[0]+(b.st.z-origin.z)*c[1];
    if (e.lvl!>=+(process.argv[5]??1)) console.log(cls,seed,e.t.toFixed(0),e.id,'lvl',e.lvl,'leg',b.p.leg,'al',al.toFixed(0),'/',race.course.L,'ac',ac.toFixed(0),'twa',b.st.twa.toFixed(0),'v',b.st.v.toFixed(1),'best',b.wd.best.toFixed(0),'fouls',b.fouls,'uns',b.unserved,b.ai!.mode,'sweep',(b.p.sweep*57.3).toFixed(0));
  }
 }
}
