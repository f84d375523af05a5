import { make, setText } from '#base/elements';
import { isPressKey } from '../input/presses';

/** A round-ended button with a picture before its words. The page is written only where something has changed. */
export class Chip {
  readonly element: HTMLButtonElement;
  private readonly label = make('span');

  /** `picture` is an element, or a letter in whose place the style sheet draws the icon that goes with `name`. */
  constructor(name: string, text: string, picture: string | HTMLElement = '') {
    const drawn =
      typeof picture === 'string' ? make('i', { textContent: picture, ariaHidden: 'true' }) : picture;
    this.element = make('button', { type: 'button', className: `rx-chip ${name}` }, drawn, this.label);
    this.say(text);
  }

  say(text: string): void {
    setText(this.label, text);
  }

  light(isOn: boolean): void {
    this.element.classList.toggle('on', isOn);
  }

  show(isShown: boolean): void {
    show(this.element, isShown);
  }

  onTap(run: () => void): this {
    this.element.addEventListener('click', (event) => {
      event.stopPropagation();
      run();
    });
    return this;
  }

  /** Acts as the finger lands: in a seaway, every moment counts. A key presses it, too. */
  onPress(run: (event: PointerEvent | KeyboardEvent) => void): this {
    this.element.addEventListener('pointerdown', (event) => {
      event.preventDefault();
      event.stopPropagation();
      run(event);
    });
    this.element.addEventListener('keydown', (event) => {
      if (isPressKey(event) && !event.repeat) run(event);
    });
    // A long press would open it, and take the finger away.
    this.element.addEventListener('contextmenu', (event) => event.preventDefault());
    return this;
  }
}

export function show(element: HTMLElement, isShown: boolean): void {
  if (element.hidden === isShown) element.hidden = !isShown;
}
