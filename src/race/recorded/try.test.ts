/*
 * Plays a recorded session from loading to results against a test service and prints what comes
 * out. It holds no expectations, so it fails through a throw or the five-minute limit. One run is
 * prepared as a race, compared with the recorded finishes and stepped to its end; a second, from
 * the same session and overview, is a free sail that is sought to another moment.
 */
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, test } from 'vitest';
import { makeProjector } from '#base/geo';
import { Race } from '#race/sim/race';
import { TestService } from '../../../tests/service';
import { lakeGalve } from '../../../tools/session/lake';
import { overviewFor } from './overview';
import { newMe, stepMe } from './ownstats';
import { sailedStats } from './results';
import { prepareRun } from './run';
import { land, seekRun } from './seek';
import { loadSession } from './session';

let service: TestService;
beforeAll(async () => {
  service = await TestService.start({ faults: true });
  // Kept before the replacement below, which still calls it for whatever it does not answer
  // itself.
  const real = fetch;
  globalThis.fetch = (async (url: any, init: any) => {
    const u = String(url);
    // Drops the leading "./", so "./venues/a" is read from ".cache/public/3dnew/venues/a".
    if (u.startsWith('./venues/')) return new Response(readFileSync(`.cache/public/3dnew/${u.slice(2)}`));
    if (u.startsWith('./venues-auto')) return new Response('', { status: 404 });
    // Node's fetch takes no relative address, so a path from the root gets the service's base in
    // front.
    return real(u.startsWith('/') ? service.base + u : u, init);
  }) as any;
});
afterAll(() => service.stop());

test('x', async () => {
  console.time('load');
  const S = await loadSession('trakai-race');
  console.timeEnd('load');
  console.log(
    S.cls,
    S.center,
    S.entry.id,
    S.setup.gunMs! - S.meta.start,
    S.split.fleet.map((r) => r.name),
  );
  const lake = lakeGalve();
  const ov = await overviewFor(S, makeProjector(...lake.origin));
  console.log((ov.busiest! - S.meta.start) / 60000, ov.bars.map((b) => b.n).join(' '));
  console.time('prep');
  const run = await prepareRun(S, ov, { race: true, map: lake.map });
  console.timeEnd('prep');
  const { course } = run.options;
  console.log(
    course.legs,
    course.len,
    course.L,
    course.lineM,
    course.twd,
    run.windLine,
    run.note,
    run.options.spawn,
    run.endT,
  );
  for (const r of run.results!) {
    const piece = S.activity!.timelines[r.id]!.find((p) => p.kind === 'race')!;
    console.log(
      r.id,
      r.started?.toFixed(2),
      r.finished?.toFixed(2),
      r.leg,
      'truth',
      (piece.t1_ms - run.gunMs!) / 1000,
      r.splits.map((s) => s.toFixed(0)).join(' '),
    );
  }
  const race = new Race({ ...run.options, autopilot: 'medium' });
  const me = newMe();
  console.time('race');
  while (race.t < run.endT && race.me.p.finished === null) {
    // The marks are set for the moment that the coming step starts from: race seconds become
    // milliseconds after `t0Ms`.
    run.marks.place(run.t0Ms + race.t * 1000);
    race.step();
    stepMe(me, race.me.st, 1 / 60);
  }
  console.timeEnd('race');
  console.log(race.t, race.me.p, me);
  // The same race goes on after the own boat's finish, so that boats still out can finish too;
  // `me` is no longer stepped.
  while (race.t < run.endT) {
    run.marks.place(run.t0Ms + race.t * 1000);
    race.step();
  }
  let worst = 0;
  for (const b of race.boats)
    if (b.rec && !b.scenery) {
      const r = run.results!.find((x) => x.id === b.rec!.boatId)!;
      // A missing finish counts as −1 on both sides: two of them differ by 0, while one against
      // 1500 s gives 1501.
      worst = Math.max(worst, Math.abs((b.p.finished ?? -1) - (r.finished ?? -1)));
    }
  console.log('worst', worst);
  const free = await prepareRun(S, ov, { race: false, at: S.meta.start + 300000, map: lake.map });
  const sail = new Race({ ...free.options, autopilot: 'medium' });
  console.log(
    free.mode,
    free.options.spawn,
    free.options.recorded.length,
    Object.values(free.options.course.marks),
  );
  for (let i = 0; i < 600; i++) sail.step();
  const j = await seekRun(S, free, S.meta.start + 1800000);
  land(free, j, sail);
  console.log(
    j,
    sail.me.st.x,
    sail.boats.filter((b) => !b.recOff).length,
    sailedStats(free.tracks.fine.get('ltu-755'), free.startMs, free.startMs + 60000),
  );
}, 300000);
