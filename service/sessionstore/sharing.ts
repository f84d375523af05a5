/*
 * Makes, lists, revokes and opens links that let their holder see a session. A link is a record
 * under a public id that holds only the hash of its token, so the token leaves the service just
 * once, in the answer that creates it. Managing links takes an editor of the session; opening one
 * takes only the token. Revoking stamps the record and keeps it, so a revoked link can be told
 * from an unknown one.
 */
import { randomBytes } from 'node:crypto';
import type { Accounts } from '../account/accounts';
import { digest } from '../account/seal';
import { flag, onlyFields } from '../fields';
import { Refusal } from '../http';
import { shareLinkOf } from '../reader';
import type { Call, Routes } from '../router';
import type { Sessions } from './sessions';

/** Links that show a session to whoever has them. */
export function shareRoutes(sessions: Sessions, accounts: Accounts): Routes {
  // Builds the handler for one yes-or-no field of a session's edits. Any other field in the body
  // is turned down by `onlyFields`, so one route can't change the other's setting.
  const setting = (field: 'reveal_names' | 'race_public') => async (call: Call) => {
    const session = await sessions.openForEditor(call);
    const body = await call.body();
    onlyFields(body, [field]);
    const isOn = flag(body, field);
    await sessions.write(session, { [field]: isOn });
    return { [field]: isOn };
  };

  return {
    'GET /sessions/:session/share-links': async (call) => {
      const { entry, edits } = await sessions.openForEditor(call);
      const links = Object.entries(sessions.store.kept.share_links)
        .filter(([, link]) => link.session_id === entry.id)
        .map(([id, { created_ms, by, revoked_ms }]) => ({
          id,
          created_at: new Date(created_ms).toISOString(),
          by: accounts.user(by)?.display_name,
          ...(revoked_ms === null ? {} : { revoked_at: new Date(revoked_ms).toISOString() }),
        }));
      return { links, reveal_names: edits.reveal_names, race_public: edits.race_public };
    },

    'POST /sessions/:session/share-links': async (call) => {
      const { entry } = await sessions.openForEditor(call);
      const id = randomBytes(6).toString('hex');
      // Made apart from `id`, which shows up in lists and in the address for deleting: knowing an
      // id doesn't open the session.
      const token = randomBytes(18).toString('base64url');
      await sessions.store.change((state) => {
        state.share_links[id] = {
          session_id: entry.id,
          token_hash: digest(token),
          created_ms: call.now,
          by: call.reader.user!.user_id,
          revoked_ms: null,
        };
      });
      return { id, url: `${call.site}/3dnew/?share=${token}` };
    },

    'DELETE /sessions/:session/share-links/:link': async (call) => {
      const { entry } = await sessions.openForEditor(call);
      await sessions.store.change(({ share_links }) => {
        const link = share_links[call.params.link!];
        // An id that doesn't exist gives undefined here, so it gets the same answer as a link of
        // another session.
        if (link?.session_id !== entry.id) throw new Refusal(404, 'There is no such share link.');
        // Revoking again keeps the first time.
        link.revoked_ms ??= call.now;
      });
      return { ok: true };
    },

    'PUT /sessions/:session/share-links/settings': setting('reveal_names'),
    'PUT /sessions/:session/race-public': setting('race_public'),

    /** What a link opens, and whom to ask about it. */
    'GET /share/:token': async ({ params, now, reader }) => {
      const link = shareLinkOf(params.token!, sessions.store.kept);
      if (!link) throw new Refusal(404, 'There is no such share link.', { reason: 'share_gone' });
      if (link.revoked_ms !== null) {
        throw new Refusal(410, 'This share link was taken back.', { reason: 'share_revoked' });
      }
      const { session_id, by } = link;
      // Opened as the link's holder, whoever is signed in, so admission and the check for deletion
      // apply to the visit.
      const { entry, edits } = await sessions.openAs(session_id, { ...reader, share: link }, now);
      const coach = accounts.user(by);
      // Looked up at each visit, so a changed profile shows on links already handed out. A user
      // without a profile shares no address.
      const showsEmail = sessions.store.kept.profiles[by]?.share_email_on_replays;
      return {
        session_id,
        reveal_names: edits.reveal_names,
        contact: {
          coach: coach?.display_name,
          club: entry.club,
          ...(showsEmail ? { email: coach?.email } : {}),
        },
      };
    },
  };
}
