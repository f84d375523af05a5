import {
  type Check,
  type Checked,
  flag,
  list,
  maybe,
  number,
  oneOf,
  record,
  text,
  whole,
  wholes,
} from '#base/checks';
import { CLASS_IDS } from '#race/sim/classes';
import { STATE_RANGES } from './boatstate';
import { isCourse } from './course';
import { codeOk, ENV_RE } from './rooms';

export const PROTOCOL = 1;
export const COLOUR_COUNT = 12;
export const SIGNAL_COUNT = 8;
/** Computer sailors of a room, whose slots count from 1. */
const MOST_SAILORS = 9;
export const MOST_TURNS = 20;

const LARGEST = Number.MAX_SAFE_INTEGER;
const MOST_BOATS = 40;

/** A player's number; a computer sailor's is its slot below zero. */
const id = whole(-MOST_SAILORS, LARGEST);
const venue = text(/^[\w-]{1,60}$/);
const cls = oneOf(...CLASS_IDS);
const env = maybe(text(ENV_RE));
const fmt = oneOf('quick', 'full');
const seq = oneOf(30, 60);
const ai = whole(0, MOST_SAILORS);
const level = oneOf('easy', 'medium', 'hard');
const sail = text(/^\d{1,4}$/);
const col = whole(0, COLOUR_COUNT - 1);
const pass = maybe(text(/^[\w.-]{1,200}$/));
const signal = whole(0, SIGNAL_COUNT - 1);
const raceMs = whole(...STATE_RANGES[0]!);
const turns = whole(0, MOST_TURNS);
const slot = whole(1, MOST_SAILORS);

/** What a page says to the relay, by the kind that stands in `t`. */
export const TO_RELAY = {
  /** `rk` resumes a lost line, `pow` proves the sum that a newcomer works out, `acct` is an account's ticket. */
  hello: record({ v: oneOf(PROTOCOL), sail, col, rk: pass, pow: pass, acct: pass }),
  ping: record({ c: number }),
  create: record({ venue, cls, fmt, seq, ai, level, env }),
  join: record({ code: codeOk }),
  quick: record({ venue, cls }),
  start: record({}),
  leave: record({}),
  sig: record({ i: signal }),
  course: isCourse,
  /** The player's boat, and from the host its computer sailors. */
  s: record({ d: wholes(STATE_RANGES) }),
  a: record({ rt: raceMs, d: list(wholes([[1, MOST_SAILORS], ...STATE_RANGES.slice(1)]), MOST_SAILORS) }),
  fin: record({ rt: raceMs, pen: turns, slot: maybe(slot) }),
};

/** What the relay says. */
export const FROM_RELAY = {
  hi: record({ full: maybe(flag), anon: maybe(flag) }),
  welcome: record({ id: whole(1, LARGEST), rk: maybe(text(/./)), hz: maybe(number), resumed: maybe(flag) }),
  full: record({ retry: maybe(number), why: maybe(text(/./)) }),
  err: record({ e: text(/^\w{1,40}$/) }),
  pong: record({ c: number, s: number }),
  room: record({
    code: codeOk,
    state: oneOf('lobby', 'countdown', 'racing'),
    /** The players in the order they came. */
    boats: list(record({ id, sail, col }), MOST_BOATS),
    you: id,
    /** Who made the room. */
    host: id,
    ai,
    /** Boats that the course is laid for. */
    fleet: maybe(whole(1, MOST_BOATS)),
    level,
    seed: whole(-(2 ** 31), 2 ** 32),
    fmt,
    cls,
    venue,
    seq,
    env,
    /** On the relay's clock, ms. */
    gun: maybe(number),
    /** A quick match: it starts by itself, at `startAt`. */
    pub: maybe(flag),
    startAt: maybe(number),
  }),
  /** Boats' states, each after its id. */
  S: record({ d: list(wholes([[-MOST_SAILORS, LARGEST], ...STATE_RANGES]), MOST_BOATS) }),
  /** `sv`: the relay has timed it itself. */
  fin: record({ id, rt: raceMs, pen: turns, sv: maybe(flag) }),
  /** The player's finish doesn't count. */
  nf: record({ why: oneOf('ocs', 'start', 'mark') }),
  sig: record({ id, i: signal }),
  left: record({ id }),
  results: record({
    rows: list(
      record({
        id,
        sail: maybe(text(/^\d{0,4}$/)),
        ai: maybe(flag),
        rt: maybe(raceMs),
        pen: turns,
        /** It moved impossibly fast once. */
        flag: maybe(flag),
      }),
      MOST_BOATS,
    ),
  }),
};

type Kinds = Readonly<Record<string, Check<object>>>;
export type MessageOf<K extends Kinds, Kind extends keyof K> = Checked<K[Kind]>;
export type AnyMessage<K extends Kinds> = { [Kind in keyof K]: { t: Kind } & Checked<K[Kind]> }[keyof K];

export type ToRelay = AnyMessage<typeof TO_RELAY>;
export type FromRelay = AnyMessage<typeof FROM_RELAY>;
export type RoomInfo = MessageOf<typeof FROM_RELAY, 'room'>;
export type RoomWishes = MessageOf<typeof TO_RELAY, 'create'>;
export type ResultRow = MessageOf<typeof FROM_RELAY, 'results'>['rows'][number];

/** Null for whatever is none of these messages. */
export function readMessage<K extends Kinds>(kinds: K, said: string): AnyMessage<K> | null {
  let message: { t?: unknown } | null;
  try {
    message = JSON.parse(said);
  } catch {
    return null;
  }
  const kind = message?.t;
  if (typeof kind !== 'string' || !Object.hasOwn(kinds, kind)) return null;
  return kinds[kind]!(message) ? (message as AnyMessage<K>) : null;
}
