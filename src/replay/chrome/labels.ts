/*
 * Writes the spoken names of the page's controls and, on the home page, the title. The texts are
 * functions, so each call of `writeLabels` translates them afresh; it has to run again after a
 * change of language.
 */
import { t } from '#texts/lang';
import { isHome } from '../opening/frontdoor';

/** What screen readers call the page's own controls, in the page's language as of now. */
const LABELS: Readonly<Record<string, () => string>> = {
  gl: () => t('3D replay'),
  strip: () => t('Photos'),
  seats: () => t('Seat'),
  mode: () => t('View'),
  sailit: () => t('Sail it: sail among these boats in the game'),
  scrub: () => t('Time'),
  speed: () => t('Speed'),
  tlzoom: () => t('Timeline zoom'),
  back10: () => t('Back 10 seconds'),
  fwd10: () => t('Forward 10 seconds'),
};

export function writeLabels(): void {
  for (const [id, text] of Object.entries(LABELS)) {
    // An id that has no element on this page is passed over.
    document.getElementById(id)?.setAttribute('aria-label', text());
  }
  for (const button of document.querySelectorAll('[data-close]'))
    button.setAttribute('aria-label', t('Close'));
  if (isHome(location.pathname, new URLSearchParams(location.search).get('home'))) {
    document.title = `${t('Replay')} · Ventrello`;
  }
}
