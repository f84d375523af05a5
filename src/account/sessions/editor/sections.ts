/*
 * Builds the three blocks that an editor sees around the session on show: sessions near in time,
 * boats that sailed close by, and what was merged already. The rows come from the `SessionEditor`,
 * and presses go back to it through `toggle` and `moveBack`; nothing is stored here. The elements
 * are made anew on each call, so an open merge line is found again by session id and place.
 */
import { make } from '#base/elements';
import { t } from '#texts/lang';
import { factsLine, heading, listOf, makeEntry, pressable } from '../entry';
import { phoneTag, type SessionGroups, type SessionRow } from '../rows';
import { clockText, dateText, dayLabel } from '../times';
import type { SessionEditor } from './editor';
import type { ChosenSession } from './host';
import { keyOf, type Place } from './line';
import type { MergedRow, StrayRow } from './surroundings';

const SHORT_DATE: Intl.DateTimeFormatOptions = { day: 'numeric', month: 'short' };

/** What an editor may want to merge into the session on show, and what was merged into it. */
export function sections(editor: SessionEditor, groups: SessionGroups): HTMLElement[] {
  const near = editor.candidates(groups);
  const { club } = editor.shown();
  // A session can be near in time and in place. It is then offered once, among the near ones, or
  // two buttons would offer the same merge.
  const strays = editor.strays.filter(({ id }) => !near.some((row) => row.id === id));
  return [
    ...section(
      t('Merge into this session'),
      t('Sessions within 2 hours of this one. Their boats and tracks move here; you can undo it.'),
      near.map((row) => nearEntry(editor, row, club)),
    ),
    ...section(
      t('Boats that sailed near you'),
      t(
        'Sessions of your club’s phones that sailed within 2 km of this one at the same time. Their boats and tracks move here; you can undo it.',
      ),
      strays.map((row) => strayEntry(editor, row)),
    ),
    ...section(
      t('Merged into this session'),
      '',
      editor.merges.map((row) => mergedEntry(editor, row)),
    ),
  ];
}

/**
 * Gives an empty array when there are no entries, so that spreading it in `sections` leaves out
 * the heading too. An empty `about` keeps its paragraph, but hidden.
 */
function section(title: string, about: string, entries: HTMLElement[]): HTMLElement[] {
  if (!entries.length) return [];
  return [heading(title), make('p', { hidden: !about }, about), listOf(entries)];
}

function nearEntry(editor: SessionEditor, row: SessionRow, ownClub: string): HTMLElement {
  const { id, name, start, boats, club, code } = row;
  // Facts that would tell nothing new become empty strings, which `factsLine` drops: the club when
  // it is the same as that of the session on show, and the code when it already serves as the
  // name.
  const facts = [
    dayLabel(start),
    start === null ? '' : clockText(start),
    t('Boats: {n}', { n: boats ?? 0 }),
    club === ownClub ? '' : club,
    code === name ? '' : code,
    phoneTag(row),
  ];
  return makeEntry({ id, name, facts }, ...merging(editor, row, 'near'));
}

function strayEntry(editor: SessionEditor, row: StrayRow): HTMLElement {
  const { name, start, end, boats } = row;
  // A time that is not known is left out before joining, so one known time stands alone without a
  // dash.
  const times = [start, end].flatMap((ms) => (ms === null ? [] : clockText(ms))).join('–');
  const facts = [dayLabel(start), times, t('Boats: {n}', { n: boats })];
  return plainEntry(name, facts, ...merging(editor, row, 'stray'));
}

function mergedEntry(editor: SessionEditor, row: MergedRow): HTMLElement {
  const { id, name, boats, mergedAt, by, canUndo } = row;
  const when = mergedAt === null ? '' : `${dateText(mergedAt, SHORT_DATE)} ${clockText(mergedAt)}`;
  // `when &&` keeps the text empty for an unknown time, so no “merged” without a date is shown.
  const facts = [t('Boats: {n}', { n: boats ?? 0 }), when && t('merged {when}', { when }), by];
  const back = () => void editor.actions.moveBack({ id, name, boats, start: null }, editor.shown());
  return plainEntry(
    name,
    facts,
    ...(canUndo ? [pressable(t('↩ Move back'), back, 'chip back', `back ${id}`)] : []),
  );
}

/** An entry without a link, for a session that is not to be opened from here. */
function plainEntry(name: string, facts: string[], ...more: Node[]): HTMLElement {
  return make('li', {}, make('div', { className: 'entry' }, make('b', {}, name), factsLine(facts)), ...more);
}

/**
 * The merge button, followed by the editor's line while that is open for this session in this
 * place. `place` is part of the key, which tells a near entry from a stray one when the focus is
 * put back after a redraw.
 */
function merging(editor: SessionEditor, session: ChosenSession, place: Place): HTMLElement[] {
  const { id } = session;
  const isOpen = editor.isOpen(id, place);
  const button = pressable(
    t('⤵ Merge into this one'),
    () => editor.toggle(session, place),
    'chip merge',
    keyOf(id, place),
  );
  button.ariaExpanded = String(isOpen);
  // The `!` relies on `isOpen` being true only while `editor.line` is set.
  return isOpen ? [button, editor.line!.element] : [button];
}
