/*
 * Shows where a boat's start and end are cut and offers buttons to set or reset them. `render`
 * writes the lines for a boat and decides which buttons exist; `update` then renews the time and
 * the permission of the set buttons as the playhead moves. Both go through the `cuts` getter,
 * which is null for anyone without editing rights, and the whole section is then hidden.
 */
import { make, setText } from '#base/elements';
import { cutLine, endHereLabel, startHereLabel, startLine } from '#session/cuts';
import type { RosterEntry } from '#session/types';
import { t } from '#texts/lang';
import type { Cuts } from '../../editing/types';
import type { ReplayPage } from '../../page';

/**
 * The elements of one cut. They are made once and reused for every boat, and both kinds go through
 * the same loops.
 */
interface Cut {
  kind: 'start' | 'end';
  label(time: string): string;
  /** Says where the cut is set, with the button that resets it. */
  line: HTMLElement;
  text: HTMLElement;
  reset: HTMLButtonElement;
  here: HTMLButtonElement;
}

/** Where this boat's sailing begins and ends, for editors. */
export class BoatCuts {
  readonly element = make('section', { className: 'cuts' });
  private readonly start = newCut('start', startHereLabel);
  private readonly end = newCut('end', endHereLabel);
  private readonly reasons = make('p');
  private info: RosterEntry | null = null;

  constructor(private readonly page: ReplayPage) {
    const { start, end } = this;
    this.element.append(start.line, end.line, start.here, end.here, this.reasons);
    // `cuts` and `info` are looked up at the click, so the buttons act on the boat rendered last
    // and do nothing once the rights are gone.
    start.here.onclick = () => void this.cuts?.startHere(this.info?.id);
    start.reset.onclick = () => void this.cuts?.resetStart(this.info?.id);
    end.here.onclick = () => void this.cuts?.endHere(this.info?.id);
    end.reset.onclick = () => void this.cuts?.resetEnd(this.info?.id);
  }

  render(info: RosterEntry): void {
    this.info = info;
    const { cuts } = this;
    this.element.hidden = !cuts;
    if (!cuts) return;
    // The loose comparison catches both a missing cut and a cut whose `eff` is null; either gives
    // an empty time.
    const timeOf = (cut: { eff: number | null } | null) => (cut?.eff == null ? '' : cuts.format(cut.eff));
    const canStart = cuts.canStart();
    const lines = {
      start: canStart ? startLine(info.start, timeOf(info.start), { boat: true }) : null,
      end: cutLine(info.cut, timeOf(info.cut), { boat: true }),
    };
    // Must be set before `update` runs, which skips hidden buttons. The end button has no such
    // condition.
    this.start.here.hidden = !canStart;
    for (const { kind, line, text, reset } of [this.start, this.end]) {
      const said = lines[kind];
      line.hidden = !said;
      // The separator is added only when the reset button follows it.
      setText(text, said ? `${said.text}${said.reset ? ' · ' : ''}` : '');
      setText(reset, t('Reset'));
      reset.hidden = !said?.reset;
    }
    this.update();
  }

  /** The buttons follow the playhead. */
  update(): void {
    const { cuts, info } = this;
    if (!cuts || !info) return;
    const time = cuts.format(cuts.at());
    const reasons: string[] = [];
    for (const { kind, here, label } of [this.start, this.end]) {
      // Skipped before the guard is asked, so no reason appears for a button that cannot be seen.
      if (here.hidden) continue;
      // Null means that the cut may be set at the playhead; otherwise the button is disabled and
      // the reason joins the line below.
      const reason = cuts.guard(kind, info.id);
      if (reason) reasons.push(reason);
      setText(here, label(time));
      here.disabled = reason !== null;
    }
    setText(this.reasons, reasons.join(' '));
    this.reasons.hidden = reasons.length === 0;
  }

  /**
   * Asked anew on each use and not stored, so a change of rights counts from the next call.
   */
  private get cuts(): Cuts | null {
    const { editing } = this.page;
    return editing?.rights ? editing.cuts : null;
  }
}

function newCut(kind: Cut['kind'], label: Cut['label']): Cut {
  const text = make('span');
  const reset = make('button', { type: 'button', className: 'link' });
  const here = make('button', { type: 'button', className: 'chip' });
  return { kind, label, text, reset, here, line: make('p', {}, text, reset) };
}
