/*
 * Builds the column of chips for one boat and keeps it in step with the race. `build` drops the
 * former chips and has `make` create one set for the given controls; `update` then writes the
 * race's state into those that exist and skips the rest. Taps leave through `RailUses`, so the
 * rail never changes the race itself: it shows the outcome at the next `update`. Only the opening
 * and closing of the hails is its own affair.
 */
import './rail.css';

import { make } from '#base/elements';
import type { Race } from '#race/sim/race';
import { t } from '#texts/strings';
import type { PlayerHail } from '../hails/hails';
import { BoardIcon } from './boardicon';
import { Chip, show } from './chip';
import type { Control } from './controls';

/** What the rail's chips do. */
interface RailUses {
  /**
   * Gets the control's own name, such as "board" or "flatSail", which is also the key of its entry
   * in `ACTIONS`.
   */
  action(name: string): void;
  hail(kind: PlayerHail): void;
  switchAssist(): void;
  /** 0 to 1. */
  setDepower(depower: number): void;
}

/**
 * The kind that is sent, which also becomes the chip's class, and the key of its text.
 */
const HAILS = [
  ['starboard', 'hailStarboard'],
  ['room', 'hailRoom'],
  ['protest', 'hailProtest'],
] as const;

/**
 * Text keys for the controls without a case of their own in `make`. A new control needs either a
 * case there or an entry here, or the types don't match.
 */
const TEXTS = { pump: 'pump', reef: 'reef', flatSail: 'flattenSail' } as const;

/** The column of chips above the steering pad, with the controls of the boat that is sailed. */
export class Rail {
  readonly element = make('div', { id: 'rxBar', hidden: true });
  /**
   * Holds no entry for bail, right or dep: the first two are not drawn here, and the slider is no
   * `Chip` but is kept in `depRange`.
   */
  btn: Partial<Record<Control, Chip>> = {};
  depRange: HTMLInputElement | null = null;
  hailBar: HTMLElement | null = null;
  private boardIcon: BoardIcon | null = null;

  constructor(private readonly uses: RailUses) {
    document.body.append(this.element);
  }

  build(controls: readonly Control[], isSailor: boolean): void {
    this.btn = {};
    // Must come before `make`, which fills these again. What the new boat lacks stays null, so
    // `update` leaves it alone.
    this.depRange = this.hailBar = this.boardIcon = null;
    // A new hail bar starts hidden. Were the class left over from an open one, the first tap would
    // only remove it and show nothing.
    this.element.classList.remove('hailing');
    // A control may give no element (bail, right), one, or two (the hail bar and its chip).
    const chips = controls.flatMap((control) => this.make(control, isSailor));
    // Each chip covers the picture by itself: the rail as a whole has empty corners.
    for (const { dataset } of chips) dataset.covers = '';
    this.element.replaceChildren(...chips);
  }

  /** `boardAt` is the centreboard as drawn, 0 down … 1 up. */
  update({ input, me }: Race, boardAt: number, isPhoneAboard: boolean): void {
    const { btn, depRange } = this;
    show(this.element, me.p.finished === null);
    btn.board?.say(t(input.board ? 'boardUp' : 'boardDown'));
    btn.board?.light(input.board);
    this.boardIcon?.move(boardAt);
    // Reefing under way comes before the input, which the action has switched at once.
    btn.reef?.say(t(me.st.reefing ? 'reefing' : input.reef ? 'reefOut' : 'reef'));
    btn.reef?.light(input.reef);
    // The same threshold as in `flattenSail`: the chip is lit exactly when the next tap would set
    // the depower to 0.
    btn.flatSail?.light(input.depower > 0.5);
    // A range holds its value as a string, so strings are compared. Rounding matters: a slider at
    // 29 sets 0.29, and 100 * 0.29 is 28.999999999999996, which would never match "29".
    const depower = String(Math.round(100 * input.depower));
    if (depRange && depRange.value !== depower) depRange.value = depower;
    btn.phone?.show(!isPhoneAboard);
  }

  private make(control: Control, isSailor: boolean): HTMLElement[] {
    const { uses } = this;
    switch (control) {
      case 'bail':
      case 'right':
        // These stand in the middle, and only when they are needed.
        return [];
      case 'assist':
        // The words are chosen at `build` and not touched by `update`, so another assist shows
        // only after a new `build`.
        return this.add(
          control,
          assistChip(isSailor).onTap(() => uses.switchAssist()),
        );
      case 'board':
        this.boardIcon = new BoardIcon();
        return this.addAction(control, new Chip('board', t('boardDown'), this.boardIcon.element));
      case 'dep':
        return [this.makeDepower()];
      case 'hail':
        this.hailBar = this.makeHails();
        return [
          this.hailBar,
          ...this.add(control, new Chip('hail', t('hailBtn'), '📣 ').onTap(this.toggleHails)),
        ];
      case 'phone':
        return this.addAction(control, phoneChip());
      default:
        return this.addAction(control, new Chip(control, t(TEXTS[control])));
    }
  }

  /** A chip that does what its name says. */
  private addAction(control: Control, chip: Chip): HTMLElement[] {
    return this.add(
      control,
      chip.onTap(() => this.uses.action(control)),
    );
  }

  private add(control: Control, chip: Chip): HTMLElement[] {
    this.btn[control] = chip;
    return [chip.element];
  }

  /**
   * An arrow function, since it is handed to `onTap` without its object. The bar exists whenever
   * this runs, as `make` creates it just before the chip that calls this.
   */
  private readonly toggleHails = (): void => {
    const isOpen = this.element.classList.toggle('hailing');
    this.hailBar!.hidden = !isOpen;
  };

  private makeHails(): HTMLElement {
    const bar = make('div', { id: 'rxHails', hidden: true });
    for (const [kind, text] of HAILS) {
      // This chip can be tapped only while the bar is open, so the toggle closes it.
      const chip = new Chip(kind, t(text)).onTap(() => {
        this.uses.hail(kind);
        this.toggleHails();
      });
      bar.append(chip.element);
    }
    return bar;
  }

  private makeDepower(): HTMLElement {
    const range = make('input', { type: 'range', min: '0', max: '100', value: '0', ariaLabel: t('depower') });
    // Runs throughout a drag, not just at its end; 25 on the slider is passed on as 0.25.
    range.addEventListener('input', () => this.uses.setDepower(Number(range.value) / 100));
    // Focused, it would keep the keys.
    range.addEventListener('change', () => range.blur());
    range.addEventListener('pointerdown', (event) => event.stopPropagation());
    this.depRange = range;
    return make(
      'label',
      { className: 'rx-chip depower', title: t('depowerInfo') },
      `${t('depower')} `,
      range,
    );
  }
}

function assistChip(isSailor: boolean): Chip {
  // The name goes into `className` as it is, so the space makes two classes.
  const chip = isSailor
    ? new Chip('assist sailor', t('assistChipSailor'), '⛵ ')
    : new Chip('assist easy', t('assistChipEasy'), '🙂 ');
  chip.element.title = chip.element.ariaLabel = t('assistChipHint');
  return chip;
}

function phoneChip(): Chip {
  // There are no words beside the picture, so the label below is what a screen reader reads out.
  const chip = new Chip('phone', '', '📱');
  chip.element.id = 'rxPhoneBtn';
  chip.element.title = chip.element.ariaLabel = t('phoneBtn');
  return chip;
}
