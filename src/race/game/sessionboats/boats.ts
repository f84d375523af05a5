import { type CardValues, cardValues } from '#race/recorded/card';
import { poseAt } from '#race/recorded/fleet/poses';
import { windAtMs } from '#race/recorded/wind/series';
import type { Race } from '#race/sim/race';
import type { RecordedPose } from '#race/sim/types';
import { countUpTo, ManoeuvreStore } from '#session/manoeuvres';
import type { RosterEntry } from '#session/types';
import type { RecordedVoyage } from '../sessionrun/voyage';

/** Stands for the player where a boat's id may stand. */
export const ME = 'me';

/** A faster sample is an error of the recording, m/s. */
const FASTEST = 30;
const RADIANS = Math.PI / 180;

/** What is known of the player's boat and the recorded ones, at the moment that is on show. */
export class Boats {
  private readonly manoeuvres: ManoeuvreStore;

  constructor(
    readonly voyage: RecordedVoyage,
    readonly race: Race,
  ) {
    const { run } = voyage;
    this.manoeuvres = new ManoeuvreStore(run.tracks, {
      windAt: (ms) => windAtMs(run.wind?.series ?? [], ms),
      get version() {
        return run.wind?.series.length ?? 0;
      },
    });
  }

  get fleet(): readonly RosterEntry[] {
    return this.voyage.session.data.split.fleet;
  }

  get hasWind(): boolean {
    return this.voyage.run.wind !== null;
  }

  info(id: string): RosterEntry | undefined {
    return this.fleet.find((one) => one.id === id);
  }

  /** Where the recording has it now; null where it has nothing. */
  pose(id: string): RecordedPose | null {
    const { run, ms } = this.voyage;
    return poseAt(run.tracks.fine.get(id), ms);
  }

  /** Metres from the player. */
  apart({ x, z }: RecordedPose): number {
    const { st } = this.race.me;
    return Math.round(Math.hypot(x - st.x, z - st.z));
  }

  /** The player's since the start or the last jump, a recorded boat's since the session began. */
  numbers(id: string): CardValues {
    return id === ME ? this.mine() : this.recorded(id);
  }

  /** A recorded boat's over the player's own time. */
  since(id: string): CardValues {
    const { run, ms } = this.voyage;
    const { startMs, tracks } = run;
    const now = this.recorded(id);
    const before = tracks.statsAt(id, startMs);
    const turned = countUpTo(this.manoeuvres.of(id), startMs);
    const speeds = tracks
      .series(id)
      .flatMap(({ t, sog }) => (t >= startMs && t <= ms && sog !== null && sog < FASTEST ? sog : []));
    return {
      ...now,
      dist: now.dist === null || !before ? null : now.dist - before.dist,
      moving: now.moving === null || !before ? null : now.moving - before.moving,
      top: speeds.length ? Math.max(...speeds) : null,
      tacks: now.tacks - turned.tacks,
      gybes: now.gybes - turned.gybes,
      turns: now.turns - turned.turns,
    };
  }

  private recorded(id: string): CardValues {
    const { run, ms } = this.voyage;
    const twd = windAtMs(run.wind?.series ?? [], ms)?.twd ?? null;
    return cardValues(run.tracks, id, ms, { twd, manoeuvres: this.manoeuvres.of(id) });
  }

  private mine(): CardValues {
    const { st } = this.race.me;
    const { dist, moving, top, tacks, gybes } = this.voyage.me;
    return {
      has: true,
      sog: st.v,
      hdg: st.hdg,
      vmg: st.v * Math.cos(st.twa * RADIANS),
      heel: Math.abs(st.heel),
      ...{ dist, moving, top, tacks, gybes, turns: 0 },
    };
  }
}
