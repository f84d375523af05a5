/*
 * Turns the differences between two boards into short news and fades them in and out over the
 * picture. New boards feed the queue that the overlay shares, and each frame asks that queue which
 * banner is due. The page is touched only when the answer changes. A banner becomes plain words
 * first and is escaped just before it is written.
 */
import { escapeHtml } from '#base/html';
import { t } from '#texts/lang';
import type { RaceBoard } from '../board';
import { type Banner, bannerEvents } from '../race/banners';
import type { Overlay } from './overlay';
import { knots } from './words';

type Told = readonly [label: string, text: string];

/** The news across the lower third of the picture. */
export class NewsBanner {
  private shown: Banner | null = null;
  /** Events of which the viewer has heard, or never will. */
  private readonly seen = new Set<string>();

  constructor(private readonly overlay: Overlay) {}

  /** Queues what a new board brings. */
  take(before: RaceBoard | null, board: RaceBoard): void {
    // In training bannerEvents still runs with the same set of seen events; only the queueing is
    // left out.
    const { banners, tvs } = this.overlay;
    const news = bannerEvents(before, board, this.seen);
    if (!tvs.training()) for (const banner of news) banners.push(banner);
  }

  show(now: number): void {
    const { overlay } = this;
    const banner = overlay.banners.tick(now);
    // Compared by identity: while the queue hands out the same object, a frame costs no writing.
    if (banner === this.shown) return;
    this.shown = banner;
    const element = overlay.element('bc-banner');
    element.classList.toggle('on', banner !== null);
    // The last words stay while they fade away.
    if (!banner) return;
    const [label, text] = wordsOf(banner);
    // Names of boats and marks are plain text until here, and write sets them as markup, so they
    // must be escaped.
    overlay.write('bc-bk', escapeHtml(label));
    overlay.write('bc-bt', escapeHtml(text));
    element.dataset.kind = banner.kind;
  }
}

function wordsOf(banner: Banner): Told {
  switch (banner.kind) {
    case 'lead':
      return [t('Lead change'), t('{name} takes the lead', { name: banner.name })];
    case 'round': {
      // Places count from 1: names A and B give "1. A  2. B".
      const names = banner.names.map((name, place) => `${place + 1}. ${name}`);
      return [t('Mark rounding'), `${banner.mark}: ${names.join('  ')}`];
    }
    case 'ocs':
      return [t('Over early'), t('OCS: {names}', { names: banner.names.join(', ') })];
    case 'finish': {
      const { name, place } = banner;
      return [t('Finish'), place ? t('{name} finishes {place}', { name, place: ordinal(place) }) : name];
    }
    case 'best_start':
      return [t('Best start'), banner.name];
    case 'tack': {
      const v = knots(banner.loss);
      return [t('Best tack'), t('{name} — lost only {v} kn through the tack', { name: banner.name, v })];
    }
    case 'fastest':
      return [t('Fastest now'), `${banner.name} — ${knots(banner.sog)} ${t('kn')}`];
    default:
      return ['', ''];
  }
}

function ordinal(place: number): string {
  if (place === 1) return t('1st');
  if (place === 2) return t('2nd');
  return place === 3 ? t('3rd') : t('{n}th', { n: place });
}
