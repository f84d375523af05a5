/*
 * Answers sign-in, sign-out and who is signed in through the accounts, and looks up what a share
 * link opens in the catalog. Handlers return the answer's body or throw a Refusal with its status.
 */
import type { Accounts } from './accounts';
import { catalog, shareLinks } from './catalog';
import { onlyFields, text } from './fields';
import { Refusal } from './http';
import type { Call, Routes } from './router';

/** Signing in and out, and what a share link opens. */
export function authRoutes(accounts: Accounts): Routes {
  return {
    'POST /auth/login': async (call) => {
      const body = await call.body();
      onlyFields(body, ['email', 'password', 'device_marks', 'pow', 'cf_turnstile']);
      return { token: await accounts.signIn(text(body, 'email', 200), text(body, 'password', 200)) };
    },

    'POST /auth/logout': async ({ reader }) => {
      // Without a token there is nothing to end, and the answer is the same.
      if (reader.token) await accounts.signOut(reader.token);
      return { ok: true };
    },

    'GET /auth/whoami': ({ reader }: Call) => {
      if (!reader.user) throw new Refusal(401, 'Not signed in.');
      return reader.user;
    },

    'GET /auth/config': () => ({ google_client_id: null, turnstile_site_key: null }),

    'GET /share/:token': ({ params }) => {
      const link = shareLinks[params.token!];
      if (!link) throw new Refusal(404, 'There is no such share link.', { reason: 'share_gone' });
      // A link that was taken back stays listed, so it gets a 410 and its own reason instead of
      // the 404 for an unknown token.
      if (link.revoked)
        throw new Refusal(410, 'This share link was taken back.', { reason: 'share_revoked' });
      // Relies on each link naming a session of the catalog; taking `club` from a missing entry
      // would throw.
      const { club } = catalog.find(({ id }) => id === link.session_id)!;
      const { session_id, reveal_names } = link;
      return { session_id, reveal_names, contact: { coach: 'Sample Coach', club } };
    },
  };
}
