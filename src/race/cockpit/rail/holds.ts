import { make } from '#base/elements';
import type { Race } from '#race/sim/race';
import { t } from '#texts/strings';
import type { Around } from '../around';
import { Chip, show } from './chip';
import type { Control } from './controls';

type Hold = 'bail' | 'right';

const BUTTONS: Readonly<Record<Hold, { text: string; tap: string }>> = {
  bail: { text: 'bail', tap: 'bailTap' },
  right: { text: 'rightBtn', tap: 'rightTap' },
};
/** There is something to bail from here on. */
const SOME_WATER = 0.04;

/** The large buttons that save the boat: they show while they are needed, and act for as long as they are held. */
export class HoldRow {
  readonly element = make('div', { id: 'rxAct', hidden: true });
  btn: Partial<Record<Hold, Chip>> = {};

  constructor(
    private readonly input: Around['input'],
    private readonly action: (name: string) => void,
  ) {
    this.element.dataset.covers = '';
    document.body.append(this.element);
    // A call, another window, another tab: nobody tells what is let go of meanwhile.
    window.addEventListener('blur', () => this.letGo());
    document.addEventListener('visibilitychange', () => this.letGo());
  }

  build(controls: readonly Control[]): void {
    this.letGo();
    this.btn = {};
    for (const name of ['bail', 'right'] as const) {
      if (controls.includes(name)) this.btn[name] = this.make(name);
    }
    this.element.replaceChildren(...Object.values(this.btn).map((chip) => chip.element));
  }

  update({ input, me }: Race, isSailor: boolean): void {
    const { bail, right } = this.btn;
    const { st, p } = me;
    const isCapsized = st.capsized > 0;
    input.bail = this.input.held('bail');
    input.right = this.input.held('right');
    show(this.element, p.finished === null);
    bail?.light(input.bail);
    right?.light(input.right);
    this.need('bail', isSailor && !isCapsized && st.water > SOME_WATER);
    this.need('right', isSailor && isCapsized);
    if (right && isCapsized) {
      right.say(
        `${t(st.recPhase === 'board' ? 'rightHold' : 'rightBtn')} ${Math.round(100 * st.rec)}\u00a0%`,
      );
    }
  }

  letGo(): void {
    this.input.holds['bail'] = this.input.holds['right'] = false;
  }

  /** A button that goes from under a finger is let go of. */
  private need(name: Hold, isNeeded: boolean): void {
    const chip = this.btn[name];
    if (!chip || chip.element.hidden !== isNeeded) return;
    chip.show(isNeeded);
    this.input.holds[name] = false;
  }

  private make(name: Hold): Chip {
    const { holds } = this.input;
    const { text, tap } = BUTTONS[name];
    const chip = new Chip(name, t(text));
    const { element } = chip;
    element.hidden = true;
    chip.onPress((event) => {
      holds[name] = true;
      this.action(tap);
      if (!('pointerId' in event)) return;
      try {
        element.setPointerCapture(event.pointerId);
      } catch {
        // The pointer is up again already.
      }
    });
    for (const end of ['pointerup', 'pointercancel', 'lostpointercapture', 'keyup', 'blur'] as const) {
      element.addEventListener(end, () => {
        holds[name] = false;
      });
    }
    return chip;
  }
}
