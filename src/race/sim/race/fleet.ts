import { wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { mulberry32, type Rng, subSeed } from '#base/rng';
import { dirOf } from '../angles';
import { makeBoat, polarSpeed } from '../physics';
import type { Race } from '../race';
import { makeAI, startSpot } from '../sailor';
import type { BoatState, Course, Point, RaceOptions } from '../types';
import { addRecorded } from './recorded';
import { addRemote } from './remote';

const AI_COLOURS = [
  '#2e86de',
  '#29bf12',
  '#a259ff',
  '#f3a712',
  '#ff6fb5',
  '#17becf',
  '#c0392b',
  '#00a676',
  '#3d5a80',
] as const;
const AI_HULLS = ['#ffffff', '#e8edf0', '#f4efe2', '#dfe8f0'] as const;

const PLAYER = {
  slot: 0.1,
  /** Slot of the sailor that takes the helm in tests. */
  autopilotSlot: 0.3,
  v: 0.6,
  /** Headings against the wind: a beam reach on starboard, and a broad one for a sail without a race. */
  beam: -90,
  broad: 135,
};

/** How far below the line the player starts. */
const BACK = {
  /** Share of the sequence sailed at the speed of this wind angle. */
  share: 0.4,
  twa: 60,
  /** Hull lengths. */
  least: 7,
  most: 14,
  /** Kept free above the gate: metres and hull lengths. */
  gate: { metres: 8, hulls: 2 },
};

const SAILOR = {
  most: 9,
  usual: 5,
  /** Where they spread along the line, leaving the pin end a little freer. */
  aloneSlot: -0.3,
  firstSlot: -0.75,
  slots: 1.7,
  slotJitter: 0.06,
  /** Sail numbers: from this, so many. */
  number: { from: 10, count: 890 },
  /** Hull lengths behind the holding spot: from this, so many more. */
  back: { from: 0.5, more: 0.3 },
  /** Heading against the wind and its spread, degrees. */
  twa: 47,
  spread: 6,
  v: { from: 0.2, more: 0.2 },
};

/** Places everybody for the start. The order of the draws is what makes every screen place the same fleet. */
export function placeFleet(race: Race): void {
  placePlayer(race);
  if (race.mode !== 'free') placeSailors(race);
  for (const remote of race.options.live?.remotes ?? []) addRemote(race, remote);
  for (const recorded of race.options.recorded ?? []) addRecorded(race, recorded);
}

/** How many computer sailors a race gets; a free sail has none. */
export function aiCount({ nAI }: RaceOptions): number {
  return clamp(Math.trunc(nAI ?? SAILOR.usual), 0, SAILOR.most) || 0;
}

function placePlayer(race: Race): void {
  const { player = {}, autopilot } = race.options;
  race.add({
    id: 'me',
    kind: 'player',
    sail: player.sail || '7',
    nation: player.nation ?? '',
    color: player.accent ?? '#ff5b2e',
    hull: player.hull ?? '#ffffff',
    st: playerState(race),
    ...(autopilot && { ai: makeAI('me', autopilot, race.seed, PLAYER.autopilotSlot) }),
  });
}

function playerState(race: Race): BoatState {
  const { course, mode, options } = race;
  const { spawn, live } = options;
  const { twd0 } = race.wind;
  if (spawn) return makeBoat(spawn.x, spawn.z, spawn.hdg, spawn.v);
  if (mode === 'free') return makeBoat(course.origin.x, course.origin.z, twd0 + PLAYER.broad, PLAYER.v);
  const { x, z } = belowLine(course, live?.meSlot ?? PLAYER.slot, playerBack(race));
  return makeBoat(x, z, twd0 + PLAYER.beam, PLAYER.v);
}

/** The point of a slot along the line, −1 the pin end … +1 the committee boat, so many metres below it. */
function belowLine({ origin, u, c, lineM }: Course, slot: number, back: number): Point {
  const right = (slot * lineM) / 2;
  return { x: origin.x + c[0] * right - u[0] * back, z: origin.z + c[1] * right - u[1] * back };
}

function playerBack({ cls, wind, seq, course }: Race): number {
  const { length } = cls;
  const sailed = BACK.share * polarSpeed(cls, BACK.twa, wind.tws0) * seq;
  const wanted = Math.max(BACK.least * length, Math.min(sailed, BACK.most * length));
  const gate = -(course.alongOf['gate'] ?? Number.NEGATIVE_INFINITY);
  return Math.min(wanted, gate - Math.max(BACK.gate.metres, BACK.gate.hulls * length));
}

function placeSailors(race: Race): void {
  const { options, seed } = race;
  const draw = mulberry32(subSeed(seed, 'spawn'));
  const count = aiCount(options);
  const numbers = new Set(options.live ? [] : [options.player?.sail]);
  for (let i = 0; i < count; i++) {
    const slot = drawSlot(draw, i, count);
    const sail = drawNumber(draw, numbers);
    const st = sailorState(race, draw, slot);
    const id = `ai${i}`;
    const looks = {
      id,
      slot: i + 1,
      sail,
      color: AI_COLOURS[i % AI_COLOURS.length]!,
      hull: AI_HULLS[i % AI_HULLS.length]!,
      st,
    };
    if (options.live?.aiRemote) race.add({ ...looks, kind: 'remote' });
    else race.add({ ...looks, kind: 'ai', ai: makeAI(id, options.level ?? 'medium', seed, slot) });
  }
}

function drawSlot(draw: Rng, i: number, count: number): number {
  if (count === 1) return SAILOR.aloneSlot;
  return SAILOR.firstSlot + (SAILOR.slots * i) / (count - 1) + (draw() - 0.5) * SAILOR.slotJitter;
}

function drawNumber(draw: Rng, taken: Set<string | undefined>): string {
  const { from, count } = SAILOR.number;
  let number: string;
  do number = String(Math.floor(from + count * draw()));
  while (taken.has(number));
  taken.add(number);
  return number;
}

/** Just behind the spot where the sailor waits for its run to the line. */
function sailorState({ cls, course, wind }: Race, draw: Rng, slot: number): BoatState {
  const back = cls.length * (SAILOR.back.from + SAILOR.back.more * draw());
  const { H } = startSpot(course, cls, clamp(slot, -1, 1));
  const heading = wind.twd0 - SAILOR.twa;
  const [x, z] = dirOf(heading);
  const hdg = wrap360(heading + (draw() - 0.5) * SAILOR.spread);
  return makeBoat(H.x - x * back, H.z - z * back, hdg, SAILOR.v.from + SAILOR.v.more * draw());
}
