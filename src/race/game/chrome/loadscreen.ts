import { make, setText } from '#base/elements';
import { makeModal } from '#base/modal';
import { clamp } from '#base/numbers';
import { t } from '#texts/strings';

const TIPS = ['ld_1', 'ld_2', 'ld_3', 'ld_4', 'ld_5', 'ld_6', 'ld_7', 'ld_8'];
const TIP_MS = 5000;

/** Covers the page while something is on its way. The page's document brings it along, so that it stands before any
 *  script runs. */
export class LoadScreen {
  private readonly bar = make('i');
  private readonly line = make('p', { className: 'load-line', role: 'status' });
  private readonly tip = make('p', { className: 'load-tip' });
  private tipTimer: ReturnType<typeof setInterval> | undefined;
  private release: (() => void) | null = null;

  constructor(private readonly element: HTMLElement) {}

  /** How much is done, 0 to 1; without it the bar only shows that something happens. */
  show(text: string, share?: number): void {
    const { element, bar, line, tip } = this;
    if (!bar.isConnected) {
      const logo = make('div', { className: 'load-logo', ariaHidden: 'true' });
      const title = make('h1', {}, make('em', { textContent: 'Ventrello' }), ' Race');
      element.replaceChildren(logo, title, make('div', { className: 'load-bar' }, bar), line, tip);
    }
    if (element.hidden || !this.tipTimer) this.turnTips();
    bar.classList.toggle('unsure', share === undefined);
    bar.style.width = share === undefined ? '' : `${Math.round(clamp(share, 0, 1) * 100)}%`;
    setText(line, text);
    this.cover();
  }

  /** One line in place of everything: what went wrong. */
  fail(text: string): void {
    this.stopTips();
    this.element.replaceChildren(make('p', { className: 'load-fail', textContent: text }));
    this.cover();
  }

  hide(): void {
    this.stopTips();
    this.element.hidden = true;
    this.release?.();
    this.release = null;
  }

  /** Nothing beneath can be pressed unseen. */
  private cover(): void {
    const { element } = this;
    element.hidden = false;
    element.tabIndex = -1;
    this.release ??= makeModal(element, element);
  }

  private turnTips(): void {
    let next = Math.floor(Math.random() * TIPS.length);
    const turn = () => setText(this.tip, t(TIPS[next++ % TIPS.length]!));
    turn();
    this.stopTips();
    this.tipTimer = setInterval(turn, TIP_MS);
  }

  private stopTips(): void {
    clearInterval(this.tipTimer);
    this.tipTimer = undefined;
  }
}
