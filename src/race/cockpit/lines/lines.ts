/*
 * Builds the text part of the instrument card once and then refreshes it from the race. An update
 * that comes too early is dropped; one that passes hands the boat's state to the legs, wind and
 * water blocks, then rebuilds the advice if it has changed, then lets the warnings speak. Labels
 * stay empty until the language is set through `relang`.
 */
import './lines.css';

import { make, setText } from '#base/elements';
import type { Race } from '#race/sim/race';
import type { WindSample } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Around } from '../around';
import { adviceOn } from './advice';
import { LegsBar } from './legsbar';
import { Warnings } from './warnings';
import { WaterRow } from './waterrow';
import { WindBlock } from './windblock';

const EVERY_MS = 120;
const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };

/** What the instrument card says under the speed: tired legs, advice, the wind, and the water in the boat. */
export class Lines {
  readonly legs = new LegsBar();
  readonly wind = new WindBlock();
  readonly water = new WaterRow();
  private readonly advice = make('div', { id: 'rxLines' });
  private readonly help = make('button', { type: 'button', id: 'rxHelp', textContent: '?' });
  private readonly speedLabel = make('small', { id: 'rxSogLab' });
  private readonly warnings: Warnings;
  /**
   * Lets the very first update through, whatever the clock reads.
   */
  private linesAt = Number.NEGATIVE_INFINITY;
  private advised = '';

  constructor(card: HTMLElement, speed: HTMLElement, say: Around['say'], openHelp: () => void) {
    this.warnings = new Warnings(say);
    // Of the card's blocks, the one with the texts.
    const column = [...card.children].find((block) => block.contains(speed)) ?? card;
    column.append(this.legs.element, this.advice, this.wind.element, this.water.element);
    speed.prepend(this.speedLabel);
    this.help.addEventListener('click', (event) => {
      // Keeps the click from also reaching listeners on the card around the button.
      event.stopPropagation();
      openHelp();
    });
    card.append(this.help);
  }

  /** Another race: each warning may come once more. */
  reset(): void {
    this.warnings.reset();
  }

  relang(speedLabel: string): void {
    setText(this.speedLabel, speedLabel);
    this.legs.relang();
    this.help.ariaLabel = t('glossTitle');
  }

  update(now: number, race: Race, isSailor: boolean): void {
    if (now - this.linesAt < EVERY_MS) return;
    this.linesAt = now;
    const { st } = race.me;
    this.legs.show(st.stamina);
    this.wind.show(st, race.wind.at(st.x, st.z, race.t, scratchWind).gust, isSailor);
    // A class without water data passes 0, which keeps the row hidden.
    this.water.show(race.cls.water ? st.water : 0, isSailor);
    this.advise(race);
    this.warnings.update(race);
  }

  private advise(race: Race): void {
    const advice = adviceOn(race);
    // The kind is part of the key, so a line that only changes its urgency is redrawn, too. A new
    // language changes the texts and so gets through at the next update.
    const advised = advice.map(({ kind, text }) => kind + text).join('\n');
    if (advised === this.advised) return;
    this.advised = advised;
    this.advice.replaceChildren(
      ...advice.map(({ kind, text }) => make('div', { className: kind, textContent: text })),
    );
  }
}
