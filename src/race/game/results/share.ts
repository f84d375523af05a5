import { shareCode } from '#race/sim/ghost';
import type { Ghost } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Game } from '../game';

const TOAST_MS = 2500;

/** The game's own address with a ghost and the wind it sailed in; null when no link can hold it. */
export function challenge(address: string, ghost: Ghost, wind: string | null): string | null {
  const code = shareCode(ghost);
  if (!code) return null;
  return `${address.replace(/[?#].*/s, '')}#g=${code}${wind ? `&w=${wind}` : ''}`;
}

/** Hands the player a link that challenges a friend to this race. */
export async function share(game: Game): Promise<void> {
  const { race, toast, vstats } = game;
  if (!race?.ghost) return;
  const link = challenge(location.href, race.ghost, race.windParams);
  vstats?.ev('share', { a: link ? 'made' : 'failed', what: 'ghost' });
  if (!link) {
    toast(t('shareTooLong'), TOAST_MS);
    return;
  }
  await giveLink(game, link);
}

/** Hands the player a link for friends, by whatever way the device has. */
export async function giveLink({ toast, address }: Game, link: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(link);
    toast(t('copied'), TOAST_MS);
  } catch {
    // Not allowed, or not there: the device's own ways.
    if ('share' in navigator) await navigator.share({ url: link }).catch(() => null);
    else if (!address.app) prompt(t('link'), link);
  }
}
