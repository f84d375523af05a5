/*
 * Builds the sharing section as a string from the state it is given. The controls have no handlers
 * of their own: each button carries a `data-key`, and a `data-value` where one is needed, for the
 * click handler of the sheet around them. Equal state in the same language gives equal markup,
 * which lets a caller compare strings to see whether a redraw is due.
 */
import { escapeHtml } from '#base/html';
import { t } from '#texts/lang';
import type { ListedLink, MadeLink } from './sharelinks';

/**
 * While `known` is false, only `err` is used of the other fields, and the section is just a
 * heading and a note.
 */
interface Shown {
  known: boolean;
  reveal: boolean;
  racePublic: boolean;
  fresh: MadeLink | null;
  busy: boolean;
  err: string;
}

/** The section as markup, for a sheet that is drawn from such. */
export function sectionHtml(
  { known, reveal, racePublic, fresh, busy, err }: Shown,
  links: readonly ListedLink[],
  format: (ms: number) => string,
): string {
  const names = reveal ? t('Real names are shown.') : t('Names are replaced with made-up sailor names.');
  const open = t(
    'Anyone with the link can watch this replay. They cannot change anything, and videos stay locked.',
  );
  // Until the settings are read, nothing is said about names: "hidden" could be wrong.
  if (!known) return heading(t('Share this replay')) + note(err || open);
  return [
    heading(t('Share this replay')),
    note(`${open} ${names}`),
    onOff(t('Show real names in shared links'), 'share-reveal', reveal),
    row(t('Share link'), chip('share-new', t('Create a share link'), busy ? 'disabled' : '')),
    fresh ? freshLink(fresh) : '',
    ...links.map((link) => listedLink(link, format)),
    heading(t('Racing / events')),
    onOff(t('Public race board'), 'share-racepub', racePublic),
    note(
      t('Public race board and TV (anyone with the link sees names and positions during and after the race)'),
    ),
  ].join('');
}

function heading(text: string): string {
  return `<h3>${escapeHtml(text)}</h3>`;
}

function note(text: string): string {
  return `<p class="note">${escapeHtml(text)}</p>`;
}

/**
 * `chips` is finished markup and goes in as it is. `label` is plain text, escaped once for both of
 * its places.
 */
function row(label: string, chips: string): string {
  const name = escapeHtml(label);
  return `<div class="set-row"><span>${name}</span><div role="group" aria-label="${name}">${chips}</div></div>`;
}

/**
 * `key` and `attributes` are not escaped, so they have to be fixed text from the code.
 */
function chip(key: string, label: string, attributes = ''): string {
  return `<button type="button" class="chip" data-key="${key}" ${attributes}>${escapeHtml(label)}</button>`;
}

/**
 * Both chips have the same key, and the value says which way to switch. With `isOn` true, On is
 * marked as pressed and Off is not.
 */
function onOff(label: string, key: string, isOn: boolean): string {
  const on = chip(key, t('On'), `data-value="1" aria-pressed="${isOn}"`);
  const off = chip(key, t('Off'), `data-value="0" aria-pressed="${!isOn}"`);
  return row(label, on + off);
}

function freshLink({ url }: MadeLink): string {
  const field = `<input type="text" readonly value="${escapeHtml(url)}" aria-label="${escapeHtml(t('Share link'))}">`;
  return `<div class="set-row">${field}${chip('share-copy', t('Copy'))}</div>`;
}

function listedLink({ id, created_at, by }: ListedLink, format: (ms: number) => string): string {
  // Without a creation time `Date.parse` gives NaN, so `format` has to cope with that.
  const made = t('Link made {time}', { time: format(Date.parse(created_at ?? '')) });
  // Dropping an empty `by` also drops the dot that would have stood before it.
  const said = escapeHtml([made, by].filter(Boolean).join(' · '));
  // The link's id travels as the value, so the click handler knows which link to revoke.
  const revoke = `<button type="button" class="link" data-key="share-revoke" data-value="${escapeHtml(id)}">${escapeHtml(t('Revoke'))}</button>`;
  return `<p class="note">${said} · ${revoke}</p>`;
}
