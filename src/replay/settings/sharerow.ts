/*
 * Places the markup that `ShareLinks` produces in the settings sheet and passes clicks back to it.
 * The controls are replaced with each new markup, so a single handler on the container serves them
 * all and reads their `data-key` and `data-value`. After a redraw the keyboard focus goes to the
 * control that took the place of the pressed one.
 */
import { make } from '#base/elements';
import { apiBase } from '#session/api';
import { timeText } from '#texts/timetext';
import { toast } from '../chrome/toast';
import type { ReplayPage } from '../page';
import { ShareLinks } from '../share/sharelinks';
import type { Section } from './section';

/** The session's share links, for those who may make some. */
export class ShareRow implements Section {
  readonly element = make('div');
  private readonly links: ShareLinks;
  private shown = '';
  /** The control pressed last: its successor takes the keyboard over. */
  private pressed: DOMStringMap = {};

  constructor(
    private readonly page: ReplayPage,
    changed: () => void,
  ) {
    this.links = new ShareLinks({
      base: apiBase(),
      sid: page.url.session,
      token: () => page.signIn.token(),
      toast,
      onChange: changed,
    });
    this.element.onclick = ({ target }) => {
      const control = (target as Element).closest<HTMLElement>('[data-key]');
      if (!control) return;
      // Noted before the click is handled, so that a render set off by it already knows which
      // control to look for.
      this.pressed = { ...control.dataset };
      this.links.click(control.dataset.key!, control.dataset.value);
    };
  }

  render(): void {
    const { editing, signIn } = this.page;
    this.element.hidden = !editing?.rights || !signIn.token();
    if (this.element.hidden) return;
    const html = this.links.html(dayAndTime);
    // Unchanged markup leaves the elements alone, and with them the focus and any selected text.
    if (html === this.shown) return;
    this.shown = html;
    // Has to be read before the markup is replaced, as that removes the focused control.
    const focused = document.activeElement;
    // A control that was disabled meanwhile has lost the focus to the page.
    const isHere = this.element.contains(focused) || focused === document.body;
    this.element.innerHTML = html;
    if (isHere && this.pressed.key) this.focusPressed();
  }

  opened(): void {
    this.links.retry();
  }

  private focusPressed(): void {
    const { key, value } = this.pressed;
    const controls = Array.from(this.element.querySelectorAll<HTMLElement>('[data-key]'));
    // The On and Off chips of a setting share their key, so the value has to match too. If no
    // control matches, as after a link has gone from the list, the first one gets the focus.
    const successor = controls.find(({ dataset }) => dataset.key === key && dataset.value === value);
    (successor ?? controls[0])?.focus({ preventScroll: true });
  }
}

function dayAndTime(ms: number): string {
  // `toISOString` throws on an invalid date, and a link without a creation time arrives here as
  // NaN.
  if (!Number.isFinite(ms)) return '';
  const day = globalThis.TF?.date(ms) ?? new Date(ms).toISOString().slice(0, 10);
  return `${day} ${timeText(ms)}`;
}
