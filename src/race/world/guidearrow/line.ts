import { make } from '#base/elements';

/** The words that go with the pointer. */
export class GuideLine {
  readonly el = make('div', { id: 'gdLine', role: 'status', hidden: true });
  private text = '';

  constructor() {
    document.body.append(this.el);
  }

  /** `isTurn` for a call to tack or gybe now. */
  say(text: string, isTurn: boolean): void {
    const { el } = this;
    if (text !== this.text) el.textContent = this.text = text;
    el.classList.toggle('turn', isTurn);
    if (el.hidden) el.hidden = false;
  }
}
