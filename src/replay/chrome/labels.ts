import { t } from '#texts/lang';
import { isHome } from '../opening/frontdoor';

/** What screen readers call the page's own controls. */
const LABELS = {
  gl: '3D replay',
  seats: 'Seat',
  scrub: 'Time',
  speed: 'Speed',
  tlzoom: 'Timeline zoom',
  back10: 'Back 10 seconds',
  fwd10: 'Forward 10 seconds',
};

export function writeLabels(): void {
  for (const [id, text] of Object.entries(LABELS)) {
    document.getElementById(id)?.setAttribute('aria-label', t(text));
  }
  for (const button of document.querySelectorAll('[data-close]'))
    button.setAttribute('aria-label', t('Close'));
  if (isHome(location.pathname, new URLSearchParams(location.search).get('home'))) {
    document.title = `${t('Replay')} · Ventrello`;
  }
}
