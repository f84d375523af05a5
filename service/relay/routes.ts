/*
 * Answers the game's plain HTTP requests: a greeting that carries a proof-of-work challenge, a
 * visit count that is dropped, and suggestions of places. A suggestion has its fields checked
 * first, then is weighed against the same user's earlier ones and stored, all within one store
 * change.
 */
import { flag, oneOf, text } from '../fields';
import { Refusal } from '../http';
import type { Routes } from '../router';
import type { State, SuggestedPlace } from '../state';
import type { Store } from '../store';
import type { Pass } from './pass';

const WATERS = ['lake', 'sea_bay', 'lagoon', 'river', 'reservoir'];
const NO_NAME = /^.?$|:\/\/|www\.|\S@\S|[<>\p{Cc}]/iu;
const MOST_A_DAY = 5;
const DAY_MS = 86_400_000;

/** What the game asks of its relay outside live rooms. */
export function relayRoutes(store: Store<State>, pass: Pass): Routes {
  return {
    'GET /race/api/hello.json': ({ address }) => ({
      on: true,
      stats: true,
      pow: pass.challenge(address),
      anon_full: false,
    }),

    // The game counts its visits; nobody reads them here, so none is kept.
    'POST /race/api/ev': () => null,

    'POST /race/api/suggest': async ({ reader, now, body }) => {
      if (!reader.user) throw new Refusal(401, 'Sign in to suggest a place.');
      const place = { by: reader.user.user_id, at_ms: now, ...placeIn(await body()) };
      // Looking and adding happen in one callback without an await, so no other request can slip
      // in between; a Refusal is thrown before the push and adds nothing.
      return store.change(({ places }) => {
        const own = places.filter(({ by }) => by === place.by);
        const isSame = ({ name, cc }: SuggestedPlace) =>
          cc === place.cc && name.toLowerCase() === place.name.toLowerCase();
        if (own.some(isSame)) throw new Refusal(409, 'You suggested this place already.');
        // A repeat is looked for among all the user's suggestions, but the limit counts only those
        // less than 86,400,000 ms old; one exactly that old is free again.
        const today = own.filter(({ at_ms }) => now - at_ms < DAY_MS);
        if (today.length >= MOST_A_DAY) throw new Refusal(429, 'That is enough for today.');
        places.push(place);
        return { ok: true };
      });
    },
  };
}

function placeIn(fields: Record<string, unknown>) {
  const name = text(fields, 'name', 80).trim();
  const cc = text(fields, 'cc', 2);
  // Like the page, which says why: a name, and no link or e-mail address.
  if (!/\p{L}/u.test(name) || NO_NAME.test(name) || !/^[A-Z]{2}$/.test(cc)) {
    throw new Refusal(400, 'That is no place.');
  }
  // A question left unanswered stays out of the stored place and is not taken for a no.
  const answers = (['sail', 'club'] as const).flatMap((key) =>
    key in fields ? [[key, flag(fields, key)]] : [],
  );
  return { name, type: oneOf(fields, 'type', WATERS), cc, ...Object.fromEntries(answers) };
}
