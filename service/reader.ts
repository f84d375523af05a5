import type { IncomingHttpHeaders } from 'node:http';
import { type Accounts, type User, userIdOf } from './account/accounts';
import { digest } from './account/seal';
import { type CatalogEntry, replayTokens } from './catalog';
import { Refusal } from './http';
import type { ShareLink, State } from './state';

/** Who asks, by the headers of one request. */
export interface Reader {
  user: User | null;
  /** The sign-in token, valid or not; empty without one. */
  token: string;
  /** The link that the reader came by; 'lost' for one that opens nothing. */
  share: ShareLink | 'lost' | null;
  replay: string;
  client: string;
}

export function readerOf(headers: IncomingHttpHeaders, accounts: Accounts, state: Readonly<State>): Reader {
  const one = (name: string) => String(headers[name] ?? '');
  const token = /^Bearer (.+)$/.exec(one('authorization'))?.[1] ?? '';
  const share = one('x-share-token');
  const link = shareLinkOf(share, state);
  return {
    token,
    user: token ? accounts.userOf(token) : null,
    share: share ? (link && link.revoked_ms === null ? link : 'lost') : null,
    replay: one('x-replay-token'),
    client: one('x-client'),
  };
}

export function shareLinkOf(token: string, { share_links }: Readonly<State>): ShareLink | undefined {
  const hash = digest(token);
  return Object.values(share_links).find(({ token_hash }) => token_hash === hash);
}

export function isMember({ user }: Reader, entry: CatalogEntry): boolean {
  if (!user) return false;
  return user.role === 'admin' || user.club_code === entry.club || user.user_id === userIdOf(entry.owner);
}

/** Its creator, a coach of its club, or an admin. */
export function mayEdit(reader: Reader, entry: CatalogEntry): boolean {
  const { user, share } = reader;
  if (!user || share) return false;
  return user.role !== 'sailor' ? isMember(reader, entry) : user.user_id === userIdOf(entry.owner);
}

/** Refuses a reader who may not open a session, with the reason that pages tell. */
export function admit(reader: Reader, entry: CatalogEntry): void {
  if (reader.share) {
    if (reader.share !== 'lost' && reader.share.session_id === entry.id) return;
    throw new Refusal(403, 'This share link is no longer valid.', { reason: 'share_revoked' });
  }
  if (entry.public || isMember(reader, entry) || replayTokens[reader.replay] === entry.id) return;
  throw new Refusal(403, 'This session is for club members.', { reason: 'members_only' });
}

export function requireEditor(reader: Reader, entry: CatalogEntry): void {
  if (!reader.user) throw new Refusal(401, 'Sign in again to do this.');
  if (!mayEdit(reader, entry)) throw new Refusal(403, 'You may not edit this session.');
}
