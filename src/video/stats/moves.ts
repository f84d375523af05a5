import { make, setText } from '#base/elements';
import type { Units } from '#base/units';
import { t } from '#texts/lang';
import type { PlayableClip } from '../types';
import { type ClipManoeuvre, manoeuvreAt, manoeuvresIn } from './manoeuvres';
import { factsOf, headOf } from './words';

/** A boat's manoeuvres, and where they come from. */
export interface Found {
  all: readonly ClipManoeuvre[];
  isDebrief: boolean;
  /** What to say where the clip shows none. */
  none: string;
}

/** Playback goes to this long before the manoeuvre that was tapped. */
const RUN_UP_MS = 1500;
const SEPARATOR = ' · ';
/** Facts on a button; the line above has room for all. */
const SHORT = 2;

/** The clip's manoeuvres: a line about the one at the playhead, and a button for each. */
export class Moves {
  private readonly head = make('b');
  private readonly facts = make('span');
  private readonly aside = make('span', { className: 'aside' });
  private readonly source = make('small');
  readonly line = make('p', {}, this.head, this.facts, this.aside, this.source);
  readonly list = make('div', { className: 'moves' });
  private readonly chips: { button: HTMLButtonElement; head: HTMLElement; facts: HTMLElement; t: number }[] =
    [];

  constructor(private readonly jump: (t: number) => void) {}

  write({ all, isDebrief, none }: Found, clip: PlayableClip, now: number, units: Units): void {
    const shown = manoeuvresIn(all, clip);
    const at = manoeuvreAt(shown, now);
    const facts = at ? factsOf(at.manoeuvre, units) : [];
    setText(this.head, at ? headOf(at.manoeuvre) : '');
    setText(this.facts, facts.map((fact) => SEPARATOR + fact).join(''));
    setText(this.aside, at ? (at.isUnderWay ? '' : SEPARATOR + t('next to the playhead')) : none);
    setText(this.source, at && !isDebrief ? t('from the replay, not the debrief') : '');
    this.line.classList.toggle('now', !!at?.isUnderWay);

    while (this.chips.length > shown.length) this.chips.pop()!.button.remove();
    for (const [place, one] of shown.entries()) {
      const chip = this.chips[place] ?? this.add();
      chip.t = one.t;
      setText(chip.head, headOf(one));
      setText(chip.facts, factsOf(one, units).slice(0, SHORT).join(SEPARATOR));
      chip.button.classList.toggle('now', one === at?.manoeuvre && at.isUnderWay);
    }
  }

  private add() {
    const head = make('span');
    const facts = make('small');
    const onclick = () => this.jump(chip.t - RUN_UP_MS);
    const chip = { button: make('button', { type: 'button', onclick }, head, ' ', facts), head, facts, t: 0 };
    this.list.append(chip.button);
    this.chips.push(chip);
    return chip;
  }
}
