import { sin } from '#race/sim/exactmath';
import type { BoatState, RaceEvent } from '#race/sim/types';
import { type Craft, HEEL_HZ, type TruthManoeuvre, type TruthPhase, type TruthTrack } from './truth';

/** The crew's crossing belongs to a tack or gybe so many seconds away from it. */
const SAME_MOMENT_S = 2;

/** A craft as it is written down: a boat of the race simulation, or less. */
export type Logged = Pick<BoatState, 'x' | 'z' | 'hdg'> &
  Partial<Pick<BoatState, 'v' | 'heel' | 'wave' | 'twa' | 'boomSide' | 'crewSide'>>;

/** Writes down one craft as it goes. */
export class Logbook {
  readonly track: TruthTrack;
  readonly manoeuvres: TruthManoeuvre[] = [];
  readonly capsizes: TruthPhase[] = [];
  finished: number | null = null;
  /** The side the crew last sat on, and when it got up. */
  private seat: number;
  private leftSeat = 0;

  constructor(
    readonly boat: string,
    craft: Craft,
    private readonly st: Logged,
    seconds: number,
  ) {
    const column = () => new Float64Array(seconds);
    this.track = {
      boat,
      craft,
      x: column(),
      z: column(),
      heading: column(),
      pitch: column(),
      tack: new Int8Array(seconds),
      heel: new Float32Array(seconds * HEEL_HZ),
    };
    this.seat = st.crewSide ?? 0;
  }

  /** Called `HEEL_HZ` times a second. */
  note(tick: number): void {
    const { st, track } = this;
    track.heel[tick] = st.heel ?? 0;
    if (st.crewSide !== undefined) this.watchCrew(st.crewSide, tick / HEEL_HZ);
    if (tick % HEEL_HZ) return;
    const second = tick / HEEL_HZ;
    track.x[second] = st.x;
    track.z[second] = st.z;
    track.heading[second] = st.hdg;
    track.pitch[second] = pitchOf(st, second);
    track.tack[second] = st.twa === undefined ? 0 : st.twa < 0 ? -1 : 1;
  }

  /** What the race told of this boat, `t` seconds into the recording. */
  hear({ kind }: RaceEvent, t: number): void {
    const { boat, st } = this;
    if (kind === 'tack' || kind === 'gybe') {
      const boomTo = kind === 'gybe' ? st.boomSide! : st.twa! < 0 ? 1 : -1;
      this.manoeuvres.push({ boat, kind, t, boomTo, crew: null });
    } else if (kind === 'capsize') {
      this.capsizes.push({ boat, kind: 'capsized', from: t, to: t });
    } else if (kind === 'righted') {
      this.capsizes.at(-1)!.to = t;
    } else if (kind === 'finished') {
      // It may cross the line again for the fun of it.
      this.finished ??= t;
    }
  }

  private watchCrew(side: number, t: number): void {
    const sits = Math.abs(side) === 1;
    if (sits && side === -this.seat && this.leftSeat) {
      const last = this.manoeuvres.at(-1);
      if (last && !last.crew && Math.abs(last.t - this.leftSeat) < SAME_MOMENT_S)
        last.crew = [this.leftSeat, t];
    }
    if (sits) {
      this.seat = side;
      this.leftSeat = 0;
    } else this.leftSeat ||= t;
  }
}

/** The bow lifts with speed, and nods in the chop. */
function pitchOf({ v = 0, wave = 0 }: Logged, t: number): number {
  return v === 0 ? 0 : 0.6 + 0.3 * v + 0.8 * wave + 0.4 * sin(t * 2.1);
}
