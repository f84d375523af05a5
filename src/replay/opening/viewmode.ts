import { textOf } from '#account/answers';
import { t } from '#texts/lang';
import type { UrlState } from '../address';

/** What the way in allows: a share link shows one session and nothing around it, the app writes nothing. */
export interface ViewMode {
  share: boolean;
  readOnly: boolean;
  videos: boolean;
  account: boolean;
  /** The session may be noted among this device's recent ones. */
  remember: boolean;
  /** Elements that leave the page. */
  hide: readonly string[];
}

const LINKS_OUT = ['coach', 'full3d', 'sailit', 'bigscreen', 'sess-btn', 'acct'];

export function viewMode({ share, app }: Pick<UrlState, 'share' | 'app'>): ViewMode {
  const isShare = share !== '';
  return {
    share: isShare,
    readOnly: isShare || app,
    videos: !isShare,
    account: !isShare && !app,
    remember: !isShare,
    hide: isShare ? LINKS_OUT : [],
  };
}

/** What the top bar says of a shared replay; empty otherwise. */
export function shareLine({ share, reveal }: Pick<UrlState, 'share' | 'reveal'>): string {
  if (!share) return '';
  return reveal ? t('Shared replay · view only') : t('Shared replay · view only · names hidden');
}

/** Who made a share link, as the service tells. */
export interface ShareContact {
  coach?: unknown;
  club?: unknown;
  email?: unknown;
}

const EMAIL = /^[^\s<>"@]+@[^\s<>"@]+$/;

export function contactLine(contact: ShareContact | null): { text: string; email: string | null } | null {
  const { email } = contact ?? {};
  const [coach, club] = [textOf(contact?.coach), textOf(contact?.club)];
  if (!coach && !club) return null;
  const text =
    coach && club
      ? t('Shared by {coach}, {club}', { coach, club })
      : t('Shared by {coach}', { coach: coach || club });
  return { text, email: typeof email === 'string' && EMAIL.test(email) ? email : null };
}
