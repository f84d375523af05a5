import type { IncomingHttpHeaders } from 'node:http';
import type { Accounts, User } from './accounts';
import { type CatalogEntry, replayTokens, shareLinks } from './catalog';
import { Refusal } from './http';

/** Who asks, by the headers of one request. */
export interface Reader {
  user: User | null;
  /** The sign-in token, valid or not; empty without one. */
  token: string;
  share: string;
  replay: string;
  client: string;
}

export function readerOf(headers: IncomingHttpHeaders, accounts: Accounts): Reader {
  const one = (name: string) => String(headers[name] ?? '');
  const token = /^Bearer (.+)$/.exec(one('authorization'))?.[1] ?? '';
  return {
    token,
    user: token ? accounts.userOf(token) : null,
    share: one('x-share-token'),
    replay: one('x-replay-token'),
    client: one('x-client'),
  };
}

export function isMember({ user }: Reader, entry: CatalogEntry): boolean {
  return user !== null && (user.role === 'admin' || user.club_code === entry.club);
}

export function mayEdit(reader: Reader, entry: CatalogEntry): boolean {
  return isMember(reader, entry) && reader.user?.role !== 'sailor' && !reader.share;
}

/** Refuses a reader who may not open a session, with the reason that pages tell. */
export function admit(reader: Reader, entry: CatalogEntry): void {
  if (reader.share) {
    const link = shareLinks[reader.share];
    if (link && !link.revoked && link.session_id === entry.id) return;
    throw new Refusal(403, 'This share link is no longer valid.', { reason: 'share_revoked' });
  }
  if (entry.public || isMember(reader, entry) || replayTokens[reader.replay] === entry.id) return;
  throw new Refusal(403, 'This session is for club members.', { reason: 'members_only' });
}

export function requireEditor(reader: Reader, entry: CatalogEntry): void {
  if (!reader.user) throw new Refusal(401, 'Sign in again to do this.');
  if (!mayEdit(reader, entry)) throw new Refusal(403, 'You may not edit this session.');
}

/** Readers who see made-up names in place of the sailors' names and boats' ids. */
export function seesMadeUpNames(reader: Reader, entry: CatalogEntry): boolean {
  if (reader.share) return !shareLinks[reader.share]?.reveal_names;
  return reader.client === 'race' && !isMember(reader, entry);
}
