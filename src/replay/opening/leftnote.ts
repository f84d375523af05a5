import { readStored, removeStored, writeStored } from '#base/storage';
import { toast } from '../chrome/toast';

const KEY = 've3d.note';
const AFTER_MS = 1500;
const SHOWN_MS = 6000;

/** Leaves word of a session that is no more, for the page that opens next in this tab. */
export function leaveNote(text: string): void {
  writeStored(KEY, text, 'sessionStorage');
}

export function showLeftNote(): void {
  const note = readStored(KEY, 'sessionStorage');
  if (!note) return;
  removeStored(KEY, 'sessionStorage');
  setTimeout(() => toast(note, SHOWN_MS), AFTER_MS);
}
