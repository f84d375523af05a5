import { t } from '#texts/lang';

type Text = () => string;

/** What the page can do for a viewer all the same: the list of sessions, or the way to sign in. */
export type Offer = 'sessions' | 'members';

/** Why no replay shows. The texts are functions, so that they follow the page's language. */
export class EarlyEnd extends Error {
  override name = 'EarlyEnd';

  constructor(
    readonly line: Text,
    /** What the top bar says meanwhile. */
    readonly heading: { name: Text; sub: Text } = { name: () => t('Replay'), sub: () => '' },
    readonly offer?: Offer,
  ) {
    super(line());
  }
}

export function noConnection(): EarlyEnd {
  return new EarlyEnd(() =>
    t('No connection — a replay needs the network to load its session. Try again when you are back online.'),
  );
}

/** `what`: what of the replay could not be read; the whole session unless another text is given. */
export function couldNotLoad(what: Text = () => t('Could not load the session.')): EarlyEnd {
  return new EarlyEnd(what);
}

export function noPicture(): EarlyEnd {
  return new EarlyEnd(() =>
    t('This browser cannot draw in 3D (WebGL is missing or switched off), and the replay needs it.'),
  );
}

/** There is nothing that the page would open by itself. */
export function pickSession(): EarlyEnd {
  const line = () => t('Pick a session');
  return new EarlyEnd(line, { name: () => t('Replay'), sub: line }, 'sessions');
}

/** The viewer may not see this session; `reason` is the server's. */
export function membersOnly(reason: string | undefined): EarlyEnd {
  const isLostLink = reason === 'share_revoked' || reason === 'share_gone';
  return new EarlyEnd(
    () =>
      isLostLink
        ? t('This share link is no longer valid. Ask the coach for a new one.')
        : t('This replay is for club members. Sign in, or ask the coach for a share link.'),
    { name: () => t('Replay'), sub: () => t('Members only') },
    'members',
  );
}
