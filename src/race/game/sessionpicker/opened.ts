import { overviewFor, type SessionOverview } from '#race/recorded/overview';
import { loadSession, raceable, type SessionData } from '#race/recorded/session';
import { sailableMoment } from '#race/recorded/span';
import type { World } from '#race/world/world';
import type { Game } from '../game';

declare module '../game' {
  interface Game {
    /** The recorded session that was opened last: it opens again without being read. */
    session?: OpenedSession;
  }
}

export interface OpenedSession {
  readonly data: SessionData;
  readonly overview: SessionOverview;
  /** Its race is on offer. */
  readonly hasRace: boolean;
  /** What the player has chosen, or sailed last. */
  readonly choice: SailChoice;
}

export interface SailChoice {
  /** The recorded race from its gun, else a free sail. */
  race: boolean;
  /** When a free sail begins, epoch ms. */
  at: number;
}

/** Reads a session and builds its place; `at`: the moment that the player asked for. Fails with a `KeyedError`. */
export async function readSession(
  { session: last, address }: Game,
  picture: Promise<World>,
  { id, at }: { id: string; at: number | null },
): Promise<OpenedSession> {
  const isOpen = last?.data.id === id;
  // The address can narrow the fleet to some `boats`, but only in the session that it names itself.
  const only = id === address.session ? address.keys.get('boats')?.split(',') : undefined;
  const boats = only?.map((boat) => boat.trim()).filter(Boolean);
  const [data, world] = await Promise.all([isOpen ? last.data : loadSession(id, { only: boats }), picture]);
  const { proj } = await world.setVenue(data.entry);
  const overview = isOpen ? last.overview : await overviewFor(data, proj);
  const hasRace = raceable(data, at);
  const moment = sailableMoment(at ?? overview.busiest ?? data.meta.start, data.meta);
  return { data, overview, hasRace, choice: { race: hasRace, at: moment } };
}
