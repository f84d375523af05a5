/*
 * Writes a line such as "Mark · auto", joining the kind of shot to the director's mode.
 */
import { escapeHtml } from '#base/html';
import { capital, t } from '#texts/lang';
import type { ShotKind } from '../director/types';
import type { FrameInfo } from '../types';
import type { Overlay } from './overlay';

/**
 * Functions rather than texts, so that t is asked at each showing and not once at loading.
 */
const NAMES: Readonly<Record<ShotKind, () => string>> = {
  WIDE: () => t('Wide'),
  LEADER: () => t('Leader'),
  DUEL: () => t('Duel'),
  MARK: () => t('Mark'),
  START: () => t('Start'),
  FINISH: () => t('Finish'),
  ONBOARD: () => t('Onboard'),
  FASTEST: () => t('Fastest now'),
  TACK: () => capital(t('tack')),
  FOLLOW: () => t('Follow'),
};
const MODES = { auto: () => t('auto'), follow: () => t('manual'), hold: () => t('hold') };

/** What the picture shows, and who chose it. */
export function showShotName(overlay: Overlay, frame: FrameInfo | null): void {
  const { cast } = overlay;
  const kind = frame?.shot?.kind;
  // Without a cast or a shot the text is empty, which clears the previous name.
  const text = cast && kind ? `${NAMES[kind]()} · ${MODES[cast.director.mode]()}` : '';
  overlay.write('bc-shot', escapeHtml(text));
}
