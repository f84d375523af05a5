import { make, pictured } from '#base/elements';
import { t } from '#texts/lang';
import { statusOf } from '../../service';
import { sessionUrl } from '../address';
import type { SessionEditor } from './editor';
import type { ChosenSession } from './host';
import type { Offer } from './offers';
import { mergeError, mergeText } from './words';

/** Where a line was opened from: a row of the list, the word about another live session, a session near in time, boats
 *  that sailed nearby. */
export type Place = 'row' | 'live' | 'near' | 'stray';

type Content = (string | Node)[];

/** What can be done to one session, step by step. It stands under the session's row, and outlives redraws of the list. */
export class ActionLine {
  readonly element = make('fieldset', { className: 'line', tabIndex: -1 });
  private draw: () => Content = () => [t('Checking…')];
  private warnings: string[] = [];
  /** The merge puts the session on show into this one; false when this one goes into the session on show. */
  private isOutward = false;

  constructor(
    private readonly editor: SessionEditor,
    readonly session: ChosenSession,
    readonly place: Place,
    private readonly offers: Offer[],
  ) {
    this.element.dataset.key = keyOf(session.id, place);
    this.relang();
    // The service names strays only to those who may merge them: there is nothing to check.
    if (place === 'stray') this.show(this.question);
    else void this.check();
  }

  relang(): void {
    this.element.ariaLabel = t('Merge {name}', { name: this.session.name });
    this.show(this.draw);
  }

  /** Brings it into view. */
  reveal(): void {
    this.element.scrollIntoView({ block: 'nearest' });
  }

  private show(draw: () => Content): void {
    const hadFocus = this.element.contains(document.activeElement);
    this.draw = draw;
    this.element.replaceChildren(...draw());
    if (hadFocus) this.element.focus({ preventScroll: true });
    if (this.element.isConnected) this.reveal();
  }

  private async check(): Promise<void> {
    try {
      const may = await this.editor.mayEdit(this.session);
      if (may && this.offers.includes('merge')) void this.readWarnings();
      this.show(may ? (this.place === 'near' ? this.question : this.choice) : this.refusal);
    } catch (error) {
      this.fail(error);
    }
  }

  private async readWarnings(): Promise<void> {
    this.warnings = await this.editor.warnings(this.session);
    if (this.warnings.length && (this.draw === this.choice || this.draw === this.question))
      this.show(this.draw);
  }

  private readonly refusal = (): Content => [
    this.offers.every((offer) => offer === 'merge')
      ? t('Only an editor of both sessions can merge them.')
      : t('You may not change this session (only its creator, a coach of its club or an admin).'),
  ];

  private readonly choice = (): Content => {
    const buttons = this.offers.map((offer) => this.button(offer));
    const isStopOnly = this.offers.includes('stop') && !this.offers.includes('merge');
    const note = isStopOnly
      ? [make('p', {}, t('A session on the water is stopped first, then it can be deleted.'))]
      : [];
    return [...buttons, ...note, ...this.warningLines()];
  };

  private readonly question = (): Content => {
    const [source, target] = this.pair();
    return [
      make('p', {}, mergeText(source, target)),
      ...this.warningLines(),
      button(t('Merge'), () => void this.merge(), 'main'),
      button(t('Cancel'), () => this.editor.close(this)),
    ];
  };

  private readonly done = (): Content => {
    const [source, target] = this.pair();
    const a = source.name || t('this session');
    return [
      make('p', {}, t('{a} merged into {b}', { a, b: target.name })),
      make('a', { href: sessionUrl(target.id), className: 'main' }, t('Open {name}', { name: target.name })),
      button(t('Undo'), () => {
        this.editor.close(this);
        void this.editor.actions.undoMerge(source, target);
      }),
    ];
  };

  private button(offer: Offer): HTMLElement {
    const { editor, session } = this;
    const shown = editor.shown().name || t('this session');
    const ask = (isOutward: boolean) => () => {
      this.isOutward = isOutward;
      this.show(this.question);
    };
    switch (offer) {
      case 'merge':
        return button(t('⤵ Merge into {name}', { name: shown }), ask(false), 'merge');
      case 'into':
        return button(t('⤴ Merge {a} into {b}', { a: shown, b: session.name }), ask(true), 'into');
      case 'hide': {
        const hide = button(t('Hide from the list'), () => this.run(() => editor.setHidden(session, true)));
        hide.title = t(
          'Only hides it from the lists; nothing is deleted. Anyone can show hidden ones again.',
        );
        return hide;
      }
      case 'unhide':
        return button(t('Show in the list again'), () => this.run(() => editor.setHidden(session, false)));
      case 'stop':
        return button(t('■ Stop session'), () => this.run(() => editor.stop(session)));
      case 'delete':
        return button(t('🗑 Delete'), () => this.run(() => editor.actions.delete(session)), 'delete');
    }
  }

  /** One at a time; a line whose work is done goes. */
  private async run(act: () => Promise<boolean>): Promise<void> {
    this.element.disabled = true;
    const isDone = await act();
    this.element.disabled = false;
    if (isDone) this.editor.close(this);
  }

  private async merge(): Promise<void> {
    const { editor } = this;
    const [source, target] = this.pair();
    this.show(() => [t('Merging…')]);
    try {
      await editor.actions.merge(source, target, (text) => {
        this.show(() => [text]);
        // Closed meanwhile, the line has no place left to say so.
        return this.element.isConnected ? undefined : editor.host.toast(text);
      });
    } catch (error) {
      this.fail(error);
      if (!this.element.isConnected) editor.host.toast(mergeError(statusOf(error)));
      return;
    }
    if (this.isOutward) {
      this.show(this.done);
      return;
    }
    editor.close(this);
    editor.actions.sayMerged(source, target);
    editor.list.read();
    editor.host.merged();
  }

  private pair(): [source: ChosenSession, target: ChosenSession] {
    const shown = this.editor.shown();
    return this.isOutward ? [shown, this.session] : [this.session, shown];
  }

  private fail(error: unknown): void {
    const status = statusOf(error);
    this.show(() => [make('p', { className: 'trouble' }, mergeError(status))]);
  }

  private warningLines(): HTMLElement[] {
    return this.warnings.map((text) => make('p', { className: 'warning' }, ...pictured(`⚠ ${text}`)));
  }
}

/** The key of a line and of the control that opens it: after a redraw, the focus finds its way back by it. */
export function keyOf(id: string, place: Place): string {
  return `${place} ${id}`;
}

function button(text: string, press: () => void, className = ''): HTMLButtonElement {
  return make('button', { type: 'button', onclick: press, className }, ...pictured(text));
}
