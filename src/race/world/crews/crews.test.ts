import { Group, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { Race } from '#race/sim/race';
import type { RaceBoat } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import type { FleetBoat } from '#world/fleet/boats';
import { LOW } from '#world/fleet/types';
import type { Services, Stage } from '../piece';
import { Crew } from './crew';
import { farShape } from './far';
import { makeMoves } from './moves';
import { CREWS } from './seats';

const DT = 1 / 60;

const race = () => new Race({ venue: 'trakai', map: openWater(600), seed: 7, cls: 'ilca', nAI: 0 });

// At 5 m the crew has separate figures, at 100 m it is one merged mesh, so each way of drawing
// must pass the same tack.
test.each([
  { name: 'near', distance: 5 },
  { name: 'far', distance: 100 },
])('in a tack the whole crew gets to windward and faces inboard: $name', ({ distance }) => {
  const att = new Group();
  const boat = {
    info: { id: 'me', name: 'Me', color: '#ff0000' },
    att,
    length: 7.5,
    heel: 0,
    boom: 0.3,
    lvl: LOW,
    wantSide: 1,
  } as unknown as FleetBoat;
  const plan = CREWS.keelboat;
  const crew = new Crew(boat, plan, farShape(plan), false);
  const { me } = race();
  Object.assign(me.st, { hike: 1, hikeSlow: 1 });
  const heads = () => {
    att.updateMatrixWorld(true);
    // The far crew is mirrored by the sign of its scale, so a positive product means that it faces
    // the right way for its side.
    if (distance > 50) return [crew.far.root.position.x * crew.far.root.scale.x];
    return crew.near!.mates.map(({ root, figure }) => {
      const lean = figure.userData.head.getWorldPosition(new Vector3()).x - root.position.x;
      // Positive when the head is further outboard than the seat, on either side.
      return Math.sign(root.position.x) * lean;
    });
  };
  const sail = (seconds: number) => {
    for (let t = 0; t < seconds; t += DT) crew.sail(me, distance, DT, t);
    // Hidden figures are left out, as the far group stays attached while the near crew is shown.
    return att.children.filter(({ visible }) => visible).map(({ position }) => position.x);
  };
  // The smallest x speaks for the whole crew: nobody may be left in the middle or on the other
  // side.
  expect(Math.min(...sail(3))).toBeGreaterThan(0.9);
  boat.wantSide = -1;
  boat.boom = -0.3;
  expect(Math.max(...sail(3))).toBeLessThan(-0.9);
  // Leaning out over the side that they sit on.
  expect(Math.min(...heads())).toBeGreaterThan(0);
});

test('a crew bails as long as the simulation does, pumps once for each pump, and shows no failed roll', () => {
  const it = race();
  const dyn = { pump: 0, pumpCD: 0, hikeV: 0, glance: 0 };
  const scoop = vi.fn();
  const services: Services = { scoop };
  const fleet = { get: () => ({ hi: { dyn } }) };
  // With no crews in the map, moves reach only the body that the fleet returns.
  const moves = makeMoves({ race: it, fleet, services } as unknown as Stage, new Map());
  const run = (seconds: number, st: Partial<RaceBoat['st']>) => {
    Object.assign(it.me.st, st);
    for (let t = 0; t < seconds; t += DT) moves.frame(it, DT);
  };
  run(2, { bailing: true });
  // The first scoop comes at once and the next ones 0.75 s apart: at about 0, 0.75 and 1.5 s.
  expect(scoop).toHaveBeenCalledTimes(3);
  // The page shows the player's own scoop before the simulation tells of it.
  run(1, { bailing: false });
  services.crewAct!('me', 'bail');
  run(DT, { bailing: true });
  // The call itself makes the fourth scoop and restarts the 0.75 s, so the frame after it adds
  // none.
  expect(scoop).toHaveBeenCalledTimes(4);

  // Each scoop has taken 0.8 from the lean speed, so it starts again from zero.
  dyn.hikeV = 0;
  run(1, { bailing: false, lastPump: { t: 5, starts: false } });
  // The same pump stands in the state for a whole second of frames but counts once, by its time
  // `t`.
  expect(dyn.hikeV).toBe(1.6);
  // A new object for each roll, as rolls are told apart by identity; a reused one would pass for
  // already shown.
  const roll = () => ({ t: 1, held: true, fill: 0, done: true });
  run(1, { roll: roll(), rollQ: 0.9, rollGain: 0 });
  expect(dyn.hikeV).toBe(1.6);
  run(1, { roll: roll(), rollQ: 0.9, rollGain: 0.5 });
  // The pump's 1.6 and a single roll's 2.4.
  expect(dyn.hikeV).toBe(4);
});
