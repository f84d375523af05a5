import { t } from '#texts/lang';
import { pressable } from '../entry';
import type { SessionEditor } from './editor';
import { keyOf } from './line';

/** Tells of another session of the club that is on the water, as phones sometimes join the wrong one. */
export function liveLine(editor: SessionEditor): Node[] {
  const other = editor.otherLive;
  if (!other) return [];
  const { id, name, boats } = other;
  const text = t('Another session is live: {name} (boats: {n})', { name, n: boats });
  const merge = pressable(
    t('Merge into this one'),
    () => editor.toggle({ id, name, boats, start: null }, 'live'),
    'link',
    keyOf(id, 'live'),
  );
  const isOpen = editor.isOpen(id, 'live');
  merge.ariaExpanded = String(isOpen);
  const dismiss = pressable('✕', () => editor.dismiss(id), 'dismiss');
  dismiss.ariaLabel = t('Dismiss');
  const line = document.createElement('p');
  line.append(text, ' — ', merge);
  return [line, dismiss, ...(isOpen ? [editor.line!.element] : [])];
}
