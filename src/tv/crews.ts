import type { Projector } from '#base/geo';
import type { BoardRow } from '#broadcast/board';
import type { Api } from '#session/api';
import { loadRoster } from '#session/roster';
import type { Tracks } from '#session/tracks';
import type { Pose, Roster, RosterEntry } from '#session/types';

const NOBODYS_COLOUR = '#9fb4bd';

/** The boats as the page shows them: what they are called, their colours, and where they are at the moment shown. */
export class Crews {
  private readonly byId = new Map<string, RosterEntry>();
  private readonly poses = new Map<string, Pose | null>();
  private t = 0;

  constructor(
    roster: Roster,
    readonly tracks: Tracks,
  ) {
    this.take(roster);
  }

  get projector(): Projector {
    return this.tracks.proj;
  }

  /** Late ones join a session that is on the water. */
  async refresh(api: Api): Promise<void> {
    const roster = await loadRoster(api, true);
    const joined = roster.filter(({ id }) => !this.byId.has(id)).map(({ id }) => id);
    this.take(roster);
    if (joined.length) this.tracks.addBoats(joined);
  }

  readonly nameOf = (id: string): string | null => this.byId.get(id)?.name ?? null;

  readonly colourOf = (boat: BoardRow | string): string => {
    const id = typeof boat === 'string' ? boat : boat.boat_id;
    return this.byId.get(id)?.color ?? NOBODYS_COLOUR;
  };

  /** Chooses the moment that all are asked about from now on. */
  poseAt(t: number): void {
    this.t = t;
    this.poses.clear();
    this.tracks.ensure(t);
  }

  readonly poseOf = (id: string): Pose | null => {
    let pose = this.poses.get(id);
    if (pose === undefined) {
      pose = this.tracks.sample(id, this.t);
      this.poses.set(id, pose);
    }
    return pose;
  };

  private take(roster: Roster): void {
    for (const entry of roster) this.byId.set(entry.id, entry);
  }
}
