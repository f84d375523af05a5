/*
 * Gives an editor the buttons that stop the session or cut its start or end at the playhead, and
 * shows the cuts already made with a way to reset them. Both cuts run through the same code,
 * driven by the `CUTS` table. `render` updates the whole section and ends with `followPlayhead`,
 * which can also be called by itself to refresh the times and the reasons. Without an editor's
 * rights the section is hidden and both methods return early.
 */
import { make, setText } from '#base/elements';
import { type CutLine, cutLine, endHereLabel, startHereLabel, startLine } from '#session/cuts';
import { t } from '#texts/lang';
import type { Cuts } from '../editing/types';
import type { ReplayPage } from '../page';
import type { Section } from './section';

interface CutKind {
  kind: 'start' | 'end';
  label(time: string): string;
  /** The session's own cut in words; null without one. */
  line(page: ReplayPage, cuts: Cuts): CutLine | null;
  set(cuts: Cuts): Promise<void>;
  reset(cuts: Cuts): Promise<void>;
}

const CUTS: readonly CutKind[] = [
  {
    kind: 'start',
    label: startHereLabel,
    // The 0 only gives `format` a number when there is no cut; `startLine` is handed the missing
    // cut as well.
    line: ({ meta: { startCut } }, cuts) => startLine(startCut, cuts.format(startCut?.eff ?? 0)),
    set: (cuts) => cuts.startHere(),
    reset: (cuts) => cuts.resetStart(),
  },
  {
    kind: 'end',
    label: endHereLabel,
    line: ({ meta: { cut } }, cuts) => cutLine(cut, cuts.format(cut?.eff ?? 0)),
    set: (cuts) => cuts.endHere(),
    reset: (cuts) => cuts.resetEnd(),
  },
];

/** What an editor does to the session as a whole. */
export class SessionRow implements Section {
  readonly element = make('div');
  private readonly heading = make('h3');
  private readonly stop = button('chip');
  private readonly reason = make('p', { className: 'note', role: 'status' });
  /**
   * Joins each entry of the table with its own elements, so that the loops below find functions
   * and elements in one object.
   */
  private readonly cuts = CUTS.map((cut) => {
    const words = make('span');
    const reset = button('link');
    return {
      ...cut,
      chip: button('chip'),
      note: make('p', { className: 'note' }, words, reset),
      words,
      resetter: reset,
    };
  });

  constructor(
    private readonly page: ReplayPage,
    /** Makes room for the question that follows. */
    close: () => void,
  ) {
    // Stop, cut and reset are all wired through this, so the sheet closes before any of them runs.
    const act = (button: HTMLElement, run: () => void) => {
      button.onclick = () => {
        close();
        run();
      };
    };
    act(this.stop, () => page.stopSession?.());
    for (const { chip, resetter, set, reset } of this.cuts) {
      // `editing` is read at the click, not when the row is made. The assertion relies on `render`
      // hiding the section while there is none.
      act(chip, () => void set(page.editing!.cuts));
      act(resetter, () => void reset(page.editing!.cuts));
    }
    const chips = make('div', { className: 'chips' }, this.stop, ...this.cuts.map(({ chip }) => chip));
    this.element.append(this.heading, chips, ...this.cuts.map(({ note }) => note), this.reason);
  }

  render(): void {
    const { editing, live, stopSession } = this.page;
    this.element.hidden = !editing?.rights;
    if (!editing?.rights) return;
    setText(this.heading, t('This session'));
    setText(this.stop, t('■ Stop session'));
    this.stop.hidden = live.mode === 'off' || !stopSession;
    for (const { kind, chip, note, words, resetter, line } of this.cuts) {
      // The end is offered to every editor, the start only while `canStart` agrees. A start that
      // is not offered loses its line too, and with it the reset button.
      const isOffered = kind === 'end' || editing.cuts.canStart();
      const said = isOffered ? line(this.page, editing.cuts) : null;
      chip.hidden = !isOffered;
      note.hidden = !said;
      // The dot is a separator before the reset button and is left out where that button is
      // hidden.
      setText(words, said ? `${said.text}${said.reset ? ' · ' : ''}` : '');
      setText(resetter, t('Reset'));
      resetter.hidden = !said?.reset;
    }
    // Comes after the loop because it skips the chips that were hidden there.
    this.followPlayhead();
  }

  /** Cuts are made at the playhead. Where none is possible, the button is disabled and the reason shown. */
  followPlayhead(): void {
    const { editing } = this.page;
    if (!editing?.rights) return;
    const { cuts } = editing;
    const time = cuts.format(cuts.at());
    const reasons: string[] = [];
    for (const { kind, chip, label } of this.cuts) {
      if (chip.hidden) continue;
      const reason = cuts.guard(kind);
      setText(chip, label(time));
      chip.disabled = reason !== null;
      // If neither cut is possible, both reasons are shown, one after the other.
      if (reason) reasons.push(reason);
    }
    setText(this.reason, reasons.join(' '));
    this.reason.hidden = !reasons.length;
  }
}

function button(className: string): HTMLButtonElement {
  return make('button', { type: 'button', className });
}
