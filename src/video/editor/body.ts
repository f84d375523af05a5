/*
 * Chooses the rows the panel lists, by what the viewer may do, and builds the plain ones: notes,
 * the undo row and the row for adding. The panel calls `bodyFor` at each render while it is open.
 * What it gets back are descriptions: an element comes into being when a row's `make` is called.
 * Rows for clips and uploads are built elsewhere from the same desk.
 */
import { make } from '#base/elements';
import { SERVICE } from '#session/api/deployment';
import { t } from '#texts/lang';
import { lockedHint } from '../clips/lockedhint';
import { editRow, watchRow } from './cliprow';
import { actions, button, line } from './controls';
import type { Desk } from './desk';
import type { Deleted } from './edits';
import type { Row } from './rows';
import { byUrgency } from './status';
import { batchRow, uploadRow } from './uploadrows';

/** What the panel holds for whoever looks at it. */
export function bodyFor(desk: Desk, pickFiles: () => void): Row[] {
  const { clips } = desk;
  // Tested before `canAdd`, so this note stands alone even where there are clips to list.
  if (clips.isAppEditor) {
    const site = SERVICE.webDomain;
    const text = t('Videos are added and edited on the web: open this replay at {site}', { site });
    return [lineRow('note', text, 'quiet')];
  }
  if (clips.canAdd) return editorsBody(desk, pickFiles);
  // One playable clip is enough for the list; the lock is told of only when there is none.
  if (clips.playable.length) return clips.playable.map((clip) => watchRow(clip, desk));
  if (clips.locked) return [lineRow('locked', `🔒 ${lockedHint(clips.locked, clips.reason)}.`)];
  return [lineRow('none', t('No videos in this session.'))];
}

function editorsBody(desk: Desk, pickFiles: () => void): Row[] {
  const { clips, uploads, edits } = desk;
  const { items } = uploads;
  const hidden = clips.rows.filter((clip) => clip.hidden).length;
  // A deleted clip that can still be undone counts as content, so deleting the last one shows its
  // undo row without the text for an empty list.
  const isEmpty = !clips.rows.length && !items.length && !edits.deleted.length;
  // The order here is the order in the panel. The batch row needs two uploads or more. The clips
  // are copied before sorting, as `sort` works in place and the array belongs to `clips`.
  return [
    ...(items.length > 1 ? [batchRow(desk)] : []),
    ...items.map((item) => uploadRow(item, desk)),
    ...edits.deleted.map((entry) => undoRow(entry, desk)),
    ...(hidden ? [lineRow('hidden', hiddenText(hidden), 'warn')] : []),
    ...[...clips.rows].sort(byUrgency).map((clip) => editRow(clip, desk)),
    ...(isEmpty ? [lineRow('none', emptyText(), 'quiet')] : []),
    addRow(pickFiles),
  ];
}

function hiddenText(n: number): string {
  return n === 1
    ? t('1 video is hidden — only editors see it here')
    : t('{n} videos are hidden — only editors see them here', { n });
}

function emptyText(): string {
  return t(
    'No videos yet. Add one filmed during this session: it is placed on the map by its time and the boat that carried the camera.',
  );
}

function undoRow(entry: Deleted, { edits }: Desk): Row {
  // Nothing waits for the promise: `restore` tells the outcome in a toast and drops the entry, and
  // that redraws the list without this row.
  const undo = () => void edits.restore(entry);
  return {
    // The deleted clip's own key: the list then keeps this row in view, where the clip stood.
    key: entry.id,
    from: entry.label,
    make: () =>
      make(
        'div',
        { className: 'row' },
        line(t('Deleted: {what}', { what: entry.label }), 'warn'),
        actions(button(t('Undo'), undo, 'primary')),
      ),
  };
}

function addRow(pickFiles: () => void): Row {
  return {
    key: 'add',
    from: null,
    make() {
      const hints = [
        t('mp4 / mov / webm, up to 400 MB and 5 minutes; sound is kept, whistles are marked'),
        t('several at once, or drop the files here'),
      ];
      return make(
        'div',
        { className: 'row add' },
        button(t('＋ Add videos'), pickFiles, 'primary'),
        line(hints.join(' · '), 'quiet'),
      );
    },
  };
}

function lineRow(key: string, text: string, kind = ''): Row {
  return { key, from: text, make: () => line(text, kind) };
}
