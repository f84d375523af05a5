/*
 * Builds the nodes of the session lists from the present state of the list, its reader and its
 * editor. A line about a failed read comes first, then either the boat's sessions or the general
 * list, and last what was opened on this device. Nothing is kept here between two calls: the
 * buttons change the state through the list, the reader, the controls or the editor, and the next
 * call shows the result.
 */
import { t } from '#texts/lang';
import { keyOf } from './editor/line';
import { sections } from './editor/sections';
import { heading, listOf, makeEntry, pressable } from './entry';
import type { SessionList } from './list';
import { readRecent } from './recent';
import { applyHiding, type BoatSession, cleanList, phoneTag, type SessionRow } from './rows';
import { clockText, dayLabel } from './times';

/** The lists as they stand, from top to bottom. */
export function drawList(list: SessionList): Node[] {
  // Trouble is tested against null because a status of 0 is trouble as well; `troubleLine` then
  // leaves the number out.
  const { trouble, ofBoat } = list.reader;
  return [
    ...(trouble === null ? [] : [troubleLine(trouble)]),
    ...(ofBoat ? boatSessions(list) : allSessions(list)),
    ...recentSessions(list),
  ];
}

function boatSessions({ boat, reader, session }: SessionList): Node[] {
  const { boatRows, isBusy } = reader;
  const about = boat
    ? t('Sessions of {name} (every session this boat id sailed in):', { name: boat.name })
    : t('Sessions of this boat (every session this boat id sailed in):');
  // Rows not read yet differ from an empty list: "None found." needs an answer, and after a failed
  // read only the introduction stands here.
  if (!boatRows) return isBusy ? [note(about), note(t('Loading…'))] : [note(about)];
  if (!boatRows.length) return [note(about), note(t('None found.'))];
  return [note(about), ...byDay(boatRows, (row) => sailedEntry(row, session, boat?.id))];
}

function allSessions(list: SessionList): Node[] {
  const { reader, editor, hideSail, showHidden, session } = list;
  const groups = applyHiding(cleanList(reader.rows), { hideSail, showHidden, keepId: session });
  const { live, past, empty } = groups;
  // Null for everyone but an admin, which keeps clubs out of the entries. For an admin, a session
  // names its club only where it differs from the one shown.
  const ownClub = editor?.user?.role === 'admin' ? editor.shown().club : null;
  const entry = (row: SessionRow) => sessionEntry(row, list, ownClub);
  // Empty sessions do not count here, so a list of nothing else still says that there are no
  // sessions, above the button that unfolds them.
  const isBare = !live.length && !past.length && !reader.namedBoat;

  const content = [...searchLine(list), ...namedBoat(list)];
  // The editor's sections are left out of search results.
  if (editor?.canMerge && !reader.isSearch) content.push(...sections(editor, groups));
  content.push(foldings(list, groups));
  if (live.length) content.push(heading(t('On the water now')), listOf(live.map(entry)));
  content.push(...byDay(past, entry));
  // Said only when no read is running and none has failed, as otherwise the lack of rows proves
  // nothing.
  if (isBare && !reader.isBusy && reader.trouble === null) {
    content.push(note(reader.isSearch ? t('Nothing matches.') : t('No sessions.')));
  }
  // Rows from an earlier read stay on show during a new one, without this note.
  if (reader.isBusy && !reader.rows.length) content.push(note(t('Loading…')));
  if (empty.length) {
    const n = empty.length;
    const text = list.showEmpty
      ? t('Empty sessions: {n} (shown — hide)', { n })
      : t('Empty sessions: {n} (hidden — show)', { n });
    content.push(note(folding(text, () => list.toggle('showEmpty'), list.showEmpty, 'empty')));
    if (list.showEmpty) content.push(listOf(empty.map(entry)));
  }
  if (reader.more) content.push(olderButton(list));
  return content;
}

/** What the list answers, with the way back. */
function searchLine({ reader, controls }: SessionList): Node[] {
  const text = reader.wanted.text.trim();
  // A day goes before a text: when the reader has one, the text is not mentioned.
  if (reader.day !== null) {
    const back = pressable(t('back to the newest'), () => controls.clear(), 'link');
    return [note(t('Sessions on {day}', { day: reader.day }), ' · ', back)];
  }
  // Text of spaces alone is trimmed to nothing and gets no line.
  if (!text) return [];
  const line = t('Matching “{q}” in name, venue or code', { q: text });
  return [reader.isBusy ? note(line, ' · ', t('searching…')) : note(line)];
}

function namedBoat({ reader, session }: SessionList): Node[] {
  if (!reader.namedBoat) return [];
  const { id, rows } = reader.namedBoat;
  // These rows stand under a boat and not under days, so each entry carries its own day.
  return [heading(t('Boat {id}', { id })), listOf(rows.map((row) => sailedEntry(row, session, id, true)))];
}

/** What is left out of the list, and the way to see it. */
function foldings(list: SessionList, { nSail, nHidden }: { nSail: number; nHidden: number }): HTMLElement {
  const buttons: HTMLElement[] = [];
  if (nSail) {
    const text = list.hideSail
      ? t('“Sail with…” sessions: hidden ({n}) — show', { n: nSail })
      : t('“Sail with…” sessions: shown ({n}) — hide', { n: nSail });
    buttons.push(folding(text, () => list.toggle('hideSail'), list.hideSail, 'sail'));
  }
  // While hidden sessions are shown, the button stays even at a count of 0; otherwise there would
  // be no way to fold them away again.
  if (nHidden || list.showHidden) {
    const text = list.showHidden
      ? t('Hidden by an editor: {n} (shown — fold away)', { n: nHidden })
      : t('Show hidden ({n})', { n: nHidden });
    buttons.push(folding(text, () => list.toggle('showHidden'), list.showHidden, 'hidden'));
  }
  const box = note(...buttons);
  box.hidden = !buttons.length;
  return box;
}

function recentSessions({ session }: SessionList): Node[] {
  // The session on show is not offered again among those opened earlier.
  const others = readRecent().filter(({ id }) => id !== session);
  if (!others.length) return [];
  const entries = others.map((one) => makeEntry({ ...one, facts: dayAndTime(one.start) }));
  return [heading(t('Opened on this device')), listOf(entries)];
}

/** `ownClub`: the one whose sessions need not say it; null where none does. */
function sessionEntry(
  row: SessionRow,
  { editor, session }: SessionList,
  ownClub: string | null,
): HTMLElement {
  const { id, name, boats, code, club } = row;
  // A fact that does not apply is an empty string. The start is compared with null, so a time of 0
  // still counts, while a boat count of 0 is left out. A code that equals the name is not
  // repeated.
  const facts = [
    row.start === null ? '' : clockText(row.start),
    boats ? t('Boats: {n}', { n: boats }) : '',
    code === name ? '' : code,
    ownClub === null || club === ownClub ? '' : club,
    phoneTag(row),
  ];
  const more: Node[] = [];
  if (editor?.user) {
    // The word "row" is part of the key and of the open state, so the editor can tell this place
    // from another one for the same session.
    const button = pressable('⋯', () => editor.toggle(row, 'row'), 'more', keyOf(id, 'row'));
    button.ariaLabel = t('More for {name}', { name });
    button.title = t('More');
    button.ariaExpanded = String(editor.isOpen(id, 'row'));
    more.push(button);
    // The editor owns this element, so a redraw moves it here instead of making a new one. The `!`
    // relies on the editor having a line whenever `isOpen` is true.
    if (editor.isOpen(id, 'row')) more.push(editor.line!.element);
  }
  return makeEntry({ id, name, facts, isShown: id === session }, ...more);
}

function sailedEntry(row: BoatSession, session: string, boat?: string, withDay = false): HTMLElement {
  // Under a day's heading the day is cut off: a day and a clock time become the clock time alone.
  // Without a start the list is empty, and cutting it does no harm.
  const facts = withDay ? dayAndTime(row.start) : dayAndTime(row.start).slice(1);
  return makeEntry({ ...row, facts, boat, isShown: row.id === session });
}

function dayAndTime(start: number | null): string[] {
  return start === null ? [] : [dayLabel(start), clockText(start)];
}

/** Each run of sessions of one day stands under it. */
function byDay<Row extends { start: number | null }>(
  rows: readonly Row[],
  entry: (row: Row) => HTMLElement,
): HTMLElement[] {
  const days: { label: string; rows: Row[] }[] = [];
  for (const row of rows) {
    const label = dayLabel(row.start);
    // Only the last group is compared, so rows must come in order of time: days A, A, B, A would
    // give three headings, with A twice. For the first row there is no group yet, which also opens
    // one.
    if (days.at(-1)?.label !== label) days.push({ label, rows: [] });
    days.at(-1)!.rows.push(row);
  }
  return days.flatMap(({ label, rows }) => [heading(label), listOf(rows.map(entry))]);
}

function olderButton({ reader }: SessionList): HTMLElement {
  const text = reader.isBusy ? t('Loading…') : t('Older sessions');
  const button = pressable(text, () => void reader.readOlder(), 'chip', 'older');
  // Keeps a second press from asking for older sessions while a read is running.
  button.disabled = reader.isBusy;
  return button;
}

function folding(text: string, press: () => void, isOn: boolean, key: string): HTMLElement {
  const button = pressable(text, press, 'link', key);
  button.ariaPressed = String(isOn);
  return button;
}

function troubleLine(status: number): HTMLElement {
  const line = note(
    status ? t('The list could not be read ({status}).', { status }) : t('The list could not be read.'),
  );
  line.classList.add('trouble');
  return line;
}

function note(...content: (string | Node)[]): HTMLElement {
  const line = document.createElement('p');
  line.append(...content);
  return line;
}
