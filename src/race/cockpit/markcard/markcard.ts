import './markcard.css';

import { make } from '#base/elements';
import type { Race } from '#race/sim/race';
import { t } from '#texts/strings';
import type { Around } from '../around';
import { openDialog } from '../dialog';

/** From this race time on the player has the start to think of. */
const BUSY_FROM = -1;

type Needs = Pick<Around, 'toast' | 'prefs' | 'savePrefs' | 'app' | 'stats'>;

/** Tells about the course's robotic marks, until the player has read enough of them. */
export class MarkCard {
  /** The race whose results have the line about the marks. */
  private toldAfter: Race | null = null;
  private close = () => {};

  constructor(private readonly around: Needs) {}

  /** A tap on a mark's label. */
  tapped(race: Race | null): void {
    if (race && isBusy(race)) {
      const name = t('autoMarkLabel').replace(' ⓘ', '');
      this.around.toast(`${name} — ${t('autoMarkCardTitle')}`, 1500);
      return;
    }
    this.open();
  }

  open(): void {
    if (this.around.prefs.markCardNever) return;
    this.close = openDialog({
      id: 'rxCard',
      label: t('autoMarkCardTitle'),
      fill: (card, close) => {
        card.append(make('h2', { textContent: t('autoMarkCardTitle') }), this.words(), this.buttons(close));
      },
    });
    this.stat('mark_card_shown');
  }

  /** One line among the results of one race a visit, each time that these are drawn. */
  addLine(card: HTMLElement, race: Race | null): void {
    if (this.around.prefs.markCardNever || !race?.autoIds.length) return;
    this.toldAfter ??= race;
    if (this.toldAfter !== race) return;
    const line = make('button', {
      type: 'button',
      className: 'rx-markline',
      textContent: t('autoMarkResults'),
    });
    line.addEventListener('click', () => this.open());
    card.append(line);
  }

  hide(): void {
    this.close();
  }

  stat(name: string): void {
    try {
      this.around.stats?.ev(name);
    } catch {
      // Counting must not get in anybody's way.
    }
  }

  private words(): HTMLElement {
    const words = make('p', { textContent: `${t('autoMarkCardText')} ` });
    if (this.around.app) return words;
    const address = t('autoMarkCardLink');
    const link = make('a', {
      href: `https://${address}`,
      target: '_blank',
      rel: 'noopener',
      textContent: address,
    });
    link.addEventListener('click', () => this.stat('mark_link_opened'));
    words.append(link);
    return words;
  }

  private buttons(close: () => void): HTMLElement {
    const { prefs, savePrefs } = this.around;
    const never = make('button', { type: 'button', textContent: t('autoMarkCardNever') });
    const closer = make('button', { type: 'button', textContent: t('autoMarkCardClose') });
    never.addEventListener('click', () => {
      prefs.markCardNever = true;
      savePrefs();
      close();
    });
    closer.addEventListener('click', close);
    return make('div', {}, never, closer);
  }
}

function isBusy({ t: now, me, mode }: Race): boolean {
  return now > BUSY_FROM && me.p.finished === null && mode !== 'free';
}
