import type { Bridge } from '#base/obstacles';
import { classOf, withRig } from './classes';
import { DT, PRESTART } from './constants';
import { layCourse } from './course';
import { makeRecorder, RATE } from './ghost';
import {
  contacts,
  dirtyAir,
  hail,
  judge,
  makeKinetics,
  type PlayerHail,
  ruleView,
  writeRuleView,
} from './judge';
import { makeAutoMarks, markList, stepAutoMarks } from './marks';
import { bestVmg, makeBoat } from './physics';
import { makeRaceBoat, type NewBoat, settle } from './race/boat';
import { aiCount, placeFleet } from './race/fleet';
import { poseRec } from './race/recorded';
import { addRemote, pushRemote, remoteFinish, remoteGone } from './race/remote';
import { settlePlace, startsResult } from './race/results';
import { sailFleet } from './race/sailing';
import { nextTarget, positions } from './race/standings';
import { watch } from './race/watchdog';
import type {
  Assist,
  AutoMark,
  BoatClass,
  Course,
  CourseMark,
  Ghost,
  GhostRecorder,
  NextTarget,
  PlayerControls,
  PositionRow,
  Pulse,
  RaceBoat,
  RaceEnv,
  RaceEvent,
  RaceEventFields,
  RaceEventKind,
  RaceMode,
  RaceOptions,
  RaceResult,
  RemoteBoat,
  RemoteSample,
  RuleBoat,
  SolidMark,
  Spawn,
  StartsOutcome,
  VmgAngles,
  WaterMap,
  WindField,
} from './types';
import { classWater, lowBridges } from './watermap';
import { formatWind, makeWind, parseWind, toWindOpts } from './wind';

export { makeWatch } from './race/watchstate';

/** How open a venue is to waves: 0 a sheltered lake … 1 open water. */
const WAVES = {
  garda: 1,
  brisvane: 0.75,
  jurmala: 0.4,
  kisezers: 0.4,
  klaipeda: 0.4,
  riga: 0.4,
  'riga-city': 0.4,
  kaunas: 0.35,
  trakai: 0.15,
};
/** The list of drawn places is held to these, so that none is without its waves. */
export type VenueWithWaves = keyof typeof WAVES;
/** Of a place that this release does not know. */
const DEFAULT_WAVES = 0.4;

/** Steps between two decisions of sailors and judge. */
const DECIDING = 6;
const GHOST_STEPS = Math.round(1 / (DT * RATE));
const MOST_EVENTS = 200;
/** Seconds into the sequence before the best angles follow the player's own wind. */
const VMG_AFTER = 0.5;
/** Seconds after the gun at which a practice start is judged. */
const VERDICT_AFTER = 12;

/**
 * One race: its clock, boats, course, wind, rules and scoring. It owns no clock and touches no page; whoever
 * runs it calls `step` at a fixed rate, writes `input` between steps and reads the members.
 */
export class Race {
  readonly options: RaceOptions;
  readonly mode: RaceMode;
  readonly seed: number;
  readonly cls: BoatClass;
  readonly map: WaterMap;
  readonly windParams: string | null;
  readonly wind: WindField;
  readonly seq: number;
  readonly fleetSize: number;
  readonly course: Course;
  /** The venue's bridges that the mast does not fit under. */
  readonly low: Bridge[];
  readonly env: RaceEnv;
  /** The course's marks where they were laid. */
  readonly stations: Record<string, CourseMark>;

  readonly input: PlayerControls = {
    rudder: 0,
    sheet: 0.4,
    hike: 0,
    spin: false,
    depower: 0,
    board: false,
    bail: false,
    right: false,
    reef: false,
  };
  readonly pulses = new Set<Pulse>();
  /** The hike control of the step before. */
  hikeBefore = 0;
  assist: Assist;
  /** The clock stands still while the boats sail on. */
  hold = false;
  /** How far behind real time remote boats are drawn, s. */
  netDelay?: number;
  /** What the page stores this race's ghost under; null when it keeps none. */
  key: string | null = null;

  t = 0;
  readonly gunT = 0;
  /** Steps taken, held ones included; a reset leaves it alone. */
  n = 0;
  boats: RaceBoat[] = [];
  me!: RaceBoat;
  vmg!: VmgAngles;
  recorder!: GhostRecorder;
  result: RaceResult | StartsOutcome | null = null;
  ghost: Ghost | null = null;
  events: RaceEvent[] = [];

  /** The robotic marks; `relaid` once the windward one was checked against the new wind. */
  autoIds: string[] = [];
  autoMarks: AutoMark[] = [];
  relaid = false;
  /** What `markList` answers from; built at its first use after a reset. */
  solidMarks: SolidMark[] | null = null;

  /** The judge's memory: when calls were last made, and who has room at which mark and in which pair. */
  readonly cool = new Map<string, number>();
  readonly zoneRoom = new Map<string, string | null>();
  readonly pairRoom = new Map<string, string | null>();
  /** When each boat last fouled the player. */
  readonly lastFoulOn = new Map<string, number>();

  /** The boats as the rules see them, in the order of `boats`, as the last deciding step began. */
  readonly views: RuleBoat[] = [];

  constructor(options: RaceOptions) {
    this.options = options;
    this.cls = withRig(classOf(options.cls), options.rig);
    this.mode = options.mode ?? 'daily';
    this.seed = (options.seed ?? 0) >>> 0;
    const choice = parseWind(options.windParams);
    this.windParams = formatWind(choice);
    this.wind = options.wind ?? makeWind(this.seed, toWindOpts(choice));
    this.seq = options.seq === 60 ? 60 : PRESTART;
    this.fleetSize = options.fleetSize ?? expectedFleet(options);
    this.map = options.map;
    this.course = options.course ?? this.layCourse();
    this.low = lowBridges(this.map.bridges, this.cls);
    this.env = {
      wind: this.wind.at,
      isWater: classWater(this.map, this.cls),
      t: 0,
      waves: Object.hasOwn(WAVES, options.venue) ? WAVES[options.venue as VenueWithWaves] : DEFAULT_WAVES,
    };
    this.stations = structuredClone(this.course.marks);
    this.assist = options.assist ?? 'easy';
    this.reset();
  }

  /** Back to the start of the sequence, with the fleet placed afresh. */
  reset(): void {
    const { course, stations, cls, options } = this;
    this.t = this.mode === 'free' ? 0 : -this.seq;
    this.result = null;
    for (const [id, { x, z }] of Object.entries(stations)) Object.assign(course.marks[id]!, { x, z });
    this.solidMarks = null;
    this.relaid = false;
    makeAutoMarks(this);
    this.boats = [];
    placeFleet(this);
    this.me = this.boats[0]!;
    if (this.mode === 'free') Object.assign(this.me.p, { leg: 1, started: 0, gunSeen: true });
    this.recorder = makeRecorder({
      venue: options.venue,
      cls: cls.id,
      seed: this.seed,
      laps: course.lapCode,
    });
    this.vmg = bestVmg(cls, this.wind.tws0);
    this.events = [];
    for (const memory of [this.cool, this.zoneRoom, this.pairRoom, this.lastFoulOn]) memory.clear();
    this.emit('reset', this.me);
  }

  /** One step of `DT`. The order of the pieces is part of the race: a seed must sail it the same everywhere. */
  step(): void {
    const { t } = this;
    const racing = this.mode !== 'free';
    const deciding = this.n % DECIDING === 0;
    this.env.t = t;
    if (deciding) {
      if (racing && t > VMG_AFTER - this.seq) this.vmg = bestVmg(this.cls, this.me.st.tws || this.wind.tws0);
      this.lookAround();
      if (racing && t > this.gunT) watch(this);
    }
    sailFleet(this, deciding);
    contacts(this);
    if (deciding && racing) {
      judge(this, this.views);
      dirtyAir(this);
    }
    stepAutoMarks(this);
    if (deciding) settlePlace(this);
    if (!this.hold) {
      if (this.n % GHOST_STEPS === 0 && this.me.p.finished === null) this.recorder.push(t, this.me.st);
      if (this.mode === 'starts' && !this.result && t >= this.gunT + VERDICT_AFTER) startsResult(this);
      this.t += DT;
    }
    this.n++;
  }

  /** Adds a boat with fresh bookkeeping, its sail and crew where the wind puts them. */
  add(fields: NewBoat): RaceBoat {
    const boat = makeRaceBoat(fields, this.wind.twd0);
    this.boats.push(boat);
    return boat;
  }

  /** Puts the player's boat somewhere else; its state stays the same object, which others hold. */
  reseat({ x, z, hdg, v }: Spawn): void {
    const { me } = this;
    const fresh = makeBoat(x, z, hdg, v);
    settle(fresh, this.wind.twd0);
    for (const key of Object.keys(me.st)) {
      if (!Object.hasOwn(fresh, key)) delete (me.st as unknown as Record<string, unknown>)[key];
    }
    Object.assign(me.st, fresh);
    Object.assign(me.countedAt, { x, z });
    me.kin = makeKinetics();
    me.pen = null;
    me.shadow = 0;
    this.emit('reseat', me);
  }

  /** A one-shot action, taken by the next step. */
  press(kind: Pulse): void {
    this.pulses.add(kind);
  }

  /** Calls out to the boats nearby. */
  hail(kind: PlayerHail): void {
    hail(this, kind);
  }

  /** This screen sails and judges the boat. */
  local({ kind }: RaceBoat): boolean {
    return kind !== 'remote' && kind !== 'rec';
  }

  /** The boat as the rules see it now. Written into `result` when one is given. */
  rb(boat: RaceBoat, result: RuleBoat = ruleView()): RuleBoat {
    return writeRuleView(boat, this.cls, result);
  }

  /** The boat's current leg aims at that mark. */
  goingTo({ p }: RaceBoat, { id, kind }: Pick<CourseMark, 'id' | 'kind'>): boolean {
    const target = this.course.legs[p.leg]?.target;
    return target === 'gate' ? kind === 'gate' : target === id;
  }

  /** The marks as obstacles to hulls, where they are now. */
  markList(): SolidMark[] {
    return markList(this);
  }

  emit(kind: RaceEventKind, boat: RaceBoat | null = null, fields?: RaceEventFields): void {
    this.events.push({ kind, t: this.t, id: boat?.id ?? null, mine: boat?.kind === 'player', ...fields });
    if (this.events.length > MOST_EVENTS) this.events.shift();
  }

  /** The events since the last call. */
  drain(): RaceEvent[] {
    const drained = this.events;
    this.events = [];
    return drained;
  }

  /** The standings, best first. */
  positions(): PositionRow[] {
    return positions(this);
  }

  /** Where the player sails next. */
  next(): NextTarget | null {
    return nextTarget(this);
  }

  /** Null when the race has a boat of that id already. */
  addRemote(boat: RemoteBoat): RaceBoat | null {
    return addRemote(this, boat);
  }

  pushRemote(id: string, sample: RemoteSample): void {
    pushRemote(this, id, sample);
  }

  /** Another screen's boat finished at a race time, with so many penalty turns not done. */
  remoteFinish(id: string, raceSeconds: number, unserved: number): void {
    remoteFinish(this, id, raceSeconds, unserved);
  }

  remoteGone(id: string): void {
    remoteGone(this, id);
  }

  /** Poses a recorded boat for the race clock; false when the recording has nothing there. */
  poseRec(boat: RaceBoat): boolean {
    return poseRec(this, boat);
  }

  private layCourse(): Course {
    const { fmt = 'full', laps = 1, focus = [0, 0] } = this.options;
    const { map, cls, seed, wind, fleetSize } = this;
    const course = layCourse({ map, cls, seed, twd: wind.twd0, fmt, laps, focus, nBoats: fleetSize });
    if (!course) throw new Error('no course');
    return course;
  }

  /** Everybody decides from the same picture, taken before anybody moves. */
  private lookAround(): void {
    const { boats, views } = this;
    views.length = Math.min(views.length, boats.length);
    for (let i = 0; i < boats.length; i++) views[i] = this.rb(boats[i]!, views[i]);
  }
}

function expectedFleet(options: RaceOptions): number {
  if (options.mode === 'free') return 1;
  return 1 + aiCount(options) + (options.live?.remotes?.length ?? 0);
}
