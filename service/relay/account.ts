/*
 * Keeps one saved game per player id in the store, and hands a signed-in player a ticket that
 * names this id for a day. The routes for the game find the id through `playerOf`, which throws a
 * 401 when nobody is signed in. `playerOfTicket` checks with the same `secret` that `me` seals
 * with, so both must agree on how a ticket is laid out.
 */
import { isRecord } from '#base/checks';
import { isSealed, seal } from '../account/seal';
import { onlyFields } from '../fields';
import { Refusal } from '../http';
import type { Reader } from '../reader';
import type { Routes } from '../router';
import type { SavedGame, State } from '../state';
import type { Store } from '../store';

const TICKET_MS = 86_400_000;
/**
 * Must match what `me` seals: the id, then the last valid moment in ms. An id with a dot in it
 * would never match.
 */
const TICKET = /^t1\.([\w-]+)\.(\d+)\./;

/** The game that a signed-in player takes along from device to device. Of the player, only the id is kept. */
export function gameRoutes(store: Store<State>): Routes {
  return {
    'GET /race/api/me': ({ reader: { user }, now }) => {
      if (!user) return { signed: false };
      const ticket = seal(`t1.${user.user_id}.${now + TICKET_MS}`, store.kept.secret);
      return { signed: true, role: user.role, ticket };
    },

    'GET /race/api/save': ({ reader }) => ({ blob: store.kept.games[playerOf(reader)] ?? null }),

    'PUT /race/api/save': async ({ reader, body }) => {
      // Comes before `body()`, so that nobody's upload is read without a sign-in.
      const player = playerOf(reader);
      const game = savedGameIn(await body());
      await store.change(({ games }) => {
        games[player] = game;
      });
      return { ok: true };
    },

    'POST /race/api/delete': async ({ reader }) => {
      const player = playerOf(reader);
      await store.change(({ games }) => {
        delete games[player];
      });
      return { ok: true };
    },
  };
}

/** Whom a ticket lets into live rooms as a signed-in player; null for one that is made up or old. */
export function playerOfTicket(ticket: string, { secret }: Readonly<State>, now: number): string | null {
  const [, player, until] = TICKET.exec(ticket) ?? [];
  // Still good in the very millisecond of `until`. Without a match `player` is undefined, and the
  // answer null.
  return player && Number(until) >= now && isSealed(ticket, secret) ? player : null;
}

function playerOf({ user }: Reader): string {
  if (!user) throw new Refusal(401, 'Sign in to save your game.');
  return user.user_id;
}

function savedGameIn(fields: Record<string, unknown>): SavedGame {
  onlyFields(fields, ['v', 'prefs', 'ghosts', 'survey']);
  const { v, prefs, ghosts, survey } = fields;
  if (!Number.isInteger(v) || !isRecord(prefs) || !isRecord(ghosts)) {
    throw new Refusal(422, 'That is no saved game.');
  }
  return { v: v as number, prefs, ghosts, survey };
}
