/*
 * Describes a clip as a row of the panel's list, either to watch or to edit. Both kinds take the
 * clip's number and boat name from the desk and put them, with the clip, in `from`, beside the
 * `make` that draws them. An editor's row adds the state, warnings and buttons, and the tools
 * while it is unfolded. The buttons act through the desk, whose edits and questions outlive the
 * row's elements.
 */
import { make } from '#base/elements';
import { t } from '#texts/lang';
import { isWorkedOn } from '../clips/clips';
import type { Clip } from '../types';
import { clipHead } from './cliphead';
import { actions, button, line } from './controls';
import type { Desk } from './desk';
import type { Row } from './rows';
import { momentOf, paintStartTime, startTimeBox } from './starttime';
import { statusLine } from './status';
import { clipTools } from './tools';

/** A clip for a viewer who may only watch. */
export function watchRow(clip: Clip, desk: Desk): Row {
  const { number, boat } = namesOf(clip, desk);
  const watch = button(t('▶ Watch'), () => desk.watch(clip));
  return {
    key: clip.id,
    from: [clip, number, boat],
    make: () => make('div', { className: 'row' }, clipHead(clip, number, boat), actions(watch)),
  };
}

/** A clip with all that an editor can do with it. */
export function editRow(clip: Clip, desk: Desk): Row {
  const { number, boat } = namesOf(clip, desk);
  const { questions, page, clock } = desk;
  const isUnfolded = questions.unfolded === clip.id;
  // Which of the clip's questions stand open, in a fixed order.
  const asked = (['hide', 'silence', 'delete'] as const).filter((one) => questions.isOpen(one, clip.id));
  return {
    key: clip.id,
    from: [clip, number, boat, isUnfolded && [asked, page.roster()]],
    // Being unfolded, the open questions and the roster are part of `from`, the last two only
    // while the tools that need them are drawn. A folded row has `false` there.
    make() {
      const { text, kind } = statusLine(clip);
      const row = make(
        'div',
        { className: 'row' },
        clipHead(clip, number, boat),
        line(text, `state ${kind}`),
      );
      row.append(...warnings(clip));
      // A hidden clip offers nothing but showing it again, even while it is worked on. One that is
      // worked on and not hidden has no buttons at all.
      if (clip.hidden) {
        row.append(actions(button(t('Show again'), () => void desk.edits.show(clip), 'primary')));
      } else if (!isWorkedOn(clip)) {
        row.append(clipActions(clip, desk, isUnfolded));
        if (isUnfolded) row.append(clipTools(clip, desk));
      }
      return row;
    },
    // The replay's moment is not in `from`: it is painted into the row that already stands, so a
    // running clock is no reason to make the row anew.
    paint: (row) => paintStartTime(row, clock.t),
  };
}

function namesOf({ id, boat }: Clip, { clips, page }: Desk) {
  // Without a boat the null passes through and the page isn't asked for a name; `clipHead` then
  // leaves the part out. A missing number is shown there as a dash.
  return { number: clips.numbers.get(id), boat: boat && page.nameOf(boat) };
}

function warnings({ perm_names, status, error }: Clip): HTMLElement[] {
  const lines: HTMLElement[] = [];
  if (perm_names.length) {
    const names = perm_names.join(', ');
    lines.push(line(t('No video permission on the club roster for {names}', { names }), 'warn'));
  }
  if (status === 'needs_time' && error) {
    lines.push(line(`${error} ${t('Scrub the replay to the moment it starts, or type the time.')}`, 'quiet'));
  }
  return lines;
}

function clipActions(clip: Clip, desk: Desk, isUnfolded: boolean): HTMLElement {
  const needsTime = clip.status === 'needs_time';
  // A clip without a start time can be watched once it has a file: `desk.watch` opens that in a
  // new tab, as the player needs a place on the replay's clock.
  const canWatch = clip.status === 'ready' || (needsTime && clip.url !== null);
  const watch = () => desk.watch(clip);
  const edit = button(isUnfolded ? t('Done') : t('Edit'), () => {
    desk.questions.fold(clip.id);
    desk.changed();
  });
  edit.setAttribute('aria-expanded', String(isUnfolded));
  // `actions` drops what is false. While the start time is missing, setting it is the primary
  // button and watching steps back.
  return actions(
    needsTime && startTime(clip, desk),
    canWatch && button(t('▶ Watch'), watch, needsTime ? '' : 'primary'),
    edit,
  );
}

function startTime(clip: Clip, { edits, page, clock }: Desk): HTMLElement {
  const box = startTimeBox();
  const set = () => {
    // Read at the press, with the replay's moment as it is then. Only null means no usable time,
    // so a start of 0 would be sent.
    const t0_ms = momentOf(box.value, clock.t);
    if (t0_ms === null) page.toast(t('Type the time the clip started'));
    else void edits.change(clip, { t0_ms }, t('Start time set — placing the clip'));
  };
  const label = make('label', {}, t('Started at'), ' ', box);
  return make('div', { className: 'actions' }, label, button(t('Set start'), set, 'primary'));
}
