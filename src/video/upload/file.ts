import { timeFromName } from '#base/cameratime';
import { t } from '#texts/lang';
import type { NamedBoat } from '../types';
import type { UploadItem } from './item';

/** Bytes. */
const LARGEST = 400_000_000;
const KINDS = ['mp4', 'mov', 'm4v', 'webm'];
const MB = 1_000_000;

/** What keeps a file from being offered at all, for the viewer to read. */
export function fileProblem({ name, size }: File): string | null {
  const kind = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  if (!KINDS.includes(kind)) return t('Only .mp4, .mov, .m4v and .webm videos can be added');
  if (!(size > 0)) return t('The file is empty');
  return size > LARGEST ? t('Too large: {n} MB at most', { n: Math.round(LARGEST / MB) }) : null;
}

/** The files that aren't in the list yet, each once. */
export function pickNew(files: Iterable<File>, items: readonly UploadItem[]): File[] {
  const known = new Set(items.map(({ file }) => markOf(file)));
  return [...files].filter((file) => {
    const isNew = !known.has(markOf(file));
    known.add(markOf(file));
    return isNew;
  });
}

function markOf({ name, size, lastModified }: File): string {
  return JSON.stringify([name, size, lastModified]);
}

/** Most clips come from the coach, where there is one. */
export function defaultBoat(roster: readonly NamedBoat[]): string | null {
  const coaches = roster.filter(({ role }) => role === 'coach');
  return coaches.length === 1 ? coaches[0]!.id : null;
}

/** Whole from 10 MB on. */
export function megabytes(bytes: number): string {
  return `${(bytes / MB).toFixed(bytes < 10 * MB ? 1 : 0)} MB`;
}

/** UTC minus local time when the file was filmed, minutes. A copy made in winter still has summer time in its name. */
export function zoneOffset({ name, lastModified }: File): number {
  return new Date(timeFromName(name, 0) ?? (lastModified || Date.now())).getTimezoneOffset();
}
