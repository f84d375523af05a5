/*
 * Turns requests about signing in and a person's profile into calls on the accounts and the store.
 * The two sign-in handlers read the fields from the body, bundle device marks and solved challenge
 * into a proof, and leave the judging to the accounts. Handlers that need a person go through one
 * shared check, which answers 401 when the reader has no user.
 */
import { flag, onlyFields, text } from '../fields';
import { Refusal } from '../http';
import type { Reader } from '../reader';
import type { Routes } from '../router';
import type { State } from '../state';
import type { Store } from '../store';
import type { Accounts, Proof, User } from './accounts';

const MOST_MARKS = 5;

/** Signing in and out, and what a person has set for all their sessions. */
export function accountRoutes(accounts: Accounts, store: Store<State>): Routes {
  // Whoever has never saved a profile has none in the store and gets this default, with sharing
  // off.
  const profileOf = ({ user_id }: User) => store.kept.profiles[user_id] ?? { share_email_on_replays: false };

  return {
    'POST /auth/login': async (call) => {
      const body = await call.body();
      onlyFields(body, ['email', 'password', 'device_marks', 'pow', 'cf_turnstile']);
      return accounts.signIn(text(body, 'email', 200), text(body, 'password', 200), proofIn(body));
    },

    'POST /auth/claim': async (call) => {
      const body = await call.body();
      onlyFields(body, ['code', 'pow', 'cf_turnstile']);
      return accounts.claim(text(body, 'code', 40), proofIn(body));
    },

    'POST /auth/google': () => {
      throw new Refusal(404, 'Signing in with Google is not set up here.');
    },

    'POST /auth/logout': async ({ reader }) => {
      if (reader.token) await accounts.signOut(reader.token);
      return { ok: true };
    },

    'GET /auth/whoami': ({ reader }) => signedIn(reader),

    'GET /auth/config': () => ({ google_client_id: null, turnstile_site_key: null }),

    'GET /auth/profile': ({ reader }) => profileOf(signedIn(reader)),

    'PUT /auth/profile': async (call) => {
      // Comes ahead of the body, so a caller without a user gets the 401 whatever was sent.
      const user = signedIn(call.reader);
      const body = await call.body();
      onlyFields(body, ['share_email_on_replays']);
      const share_email_on_replays = flag(body, 'share_email_on_replays');
      await store.change(({ profiles }) => {
        profiles[user.user_id] = { share_email_on_replays };
      });
      return profileOf(user);
    },

    /** The clubs whose videos the user looks after. */
    'GET /my/video-clubs': ({ reader }) => {
      const { role, club_code } = signedIn(reader);
      return { clubs: role === 'sailor' ? [] : [{ code: club_code }] };
    },
  };
}

function signedIn({ user }: Reader): User {
  if (!user) throw new Refusal(401, 'Not signed in.');
  return user;
}

/**
 * Strings are picked before the cut to five, so a list of 1, 'a' and 'b' gives both letters. A
 * missing `pow` becomes an empty string, which is turned down only once a challenge is due.
 */
function proofIn(body: Record<string, unknown>): Proof {
  const marks = Array.isArray(body.device_marks) ? body.device_marks : [];
  return {
    device_marks: marks.filter((mark) => typeof mark === 'string').slice(0, MOST_MARKS),
    pow: 'pow' in body ? text(body, 'pow', 200) : '',
  };
}
