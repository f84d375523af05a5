// frames: hull shapes at times
import { writeFileSync } from 'node:fs';
import { startRace } from './sail';
/**
 * Two optional arguments follow out: the id of a boat to keep in the middle, and the width of the
 * view.
 */
const [cls,venue,wind,level,seed,t0,step,n,out]=process.argv.slice(2);
const race = startRace({seed:+seed!,cls:cls as any,venue:venue as any,wind:+wind!,level:level as any,fmt:'full'})!;
const {u,c,origin}=race.course; const L=race.cls.length;
const cols=['#ff5b2e','#2e86de','#1f9d0e','#a259ff','#c98700','#e0409c','#0f9aaa','#c0392b','#00a676','#3d5a80'];
const frames:string[]=[]; let next=+t0!; const focus=process.argv[11]; 
let fx=0,fy=0; const W=+(process.argv[12]??50);
// Ends when n frames are drawn, whether or not boats are still racing.
while (frames.length<+n!) { race.step();
 for (const e of race.drain()) if(e.kind==='foul'&&e.t>=+t0!) console.log(e.t.toFixed(1),e.kind,e.id,e.rule,e.victim);
 // The next frame is due a step after the last due time, not after race.t, so small delays do not
 // add up.
 if (race.t<next) continue; next+=+step!;
 // Across the course is x, and up the course is negative y because SVG counts y downwards: 30
 // along u and 5 along c become (5, -30).
 const pos=(x:number,z:number):[number,number]=>[(x-origin.x)*c[0]+(z-origin.z)*c[1],-((x-origin.x)*u[0]+(z-origin.z)*u[1])];
 if (focus) {const b=race.boats.find(b=>b.id===focus)!; [fx,fy]=pos(b.st.x,b.st.z);}
 let s='';
 // Headings are taken relative to the course wind, so a hull that points straight at twd is drawn
 // bow up.
 race.boats.forEach((b,i)=>{const [x,y]=pos(b.st.x,b.st.z); const h=b.st.hdg-race.course.twd; const w=race.cls.beam/2;
  // A boat with a penalty is filled pink; its label gets ! before avoidUntil and _ before
  // brakeUntil.
  s+=`<g transform="translate(${x} ${y}) rotate(${h})"><path d="M0 ${-L/2}L${w} 0L${w} ${L/2}L${-w} ${L/2}L${-w} 0Z" fill="${b.pen?'#f88':'#fff'}" stroke="${cols[i]}" stroke-width=".25"/><line x1="0" y1="${-L*.1}" x2="${-Math.sin(b.st.boom/57.3)*L*.55*-1}" y2="${-L*.1+Math.cos(b.st.boom/57.3)*L*.55}" stroke="#000" stroke-width=".15"/></g><text x="${x+w}" y="${y}" font-size="${L*.5}" fill="${cols[i]}">${b.id.replace('ai','')}${b.ai!.mode[0]}${race.t<b.ai!.avoidUntil?'!':''}${race.t<(b.ai!.brakeUntil??-99)?'_':''} ${b.st.v.toFixed(1)}</text>`});
 for (const m of race.markList()) {const [x,y]=pos(m.x,m.z); s+=`<circle cx="${x}" cy="${y}" r="${m.r}" fill="red"/>`}
 // The height is 0.8125 of the width, as 520 is of 640, so the view fills the picture.
 frames.push(`<svg style="border:1px solid #000" width="640" height="520" viewBox="${fx-W/2} ${fy-W*.4} ${W} ${W*.8125}"><text x="${fx-W/2}" y="${fy-W*.4+W*.05}" font-size="${W*.04}">${race.t.toFixed(1)}</text>${s}</svg>`);
}
writeFileSync(out!,'<body style="margin:0;width:1940px">'+frames.join(''));
