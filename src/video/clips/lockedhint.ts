import { t } from '#texts/lang';

/** Why somebody may not watch the session's clips. */
export function lockedHint(locked: number, reason: string): string {
  const what = locked === 1 ? t('{n} video', { n: 1 }) : t('{n} videos', { n: locked });
  return reason === 'not_member'
    ? t("{what} — only members of this session's club can watch", { what })
    : t('{what} — sign in as a club member to watch', { what });
}
