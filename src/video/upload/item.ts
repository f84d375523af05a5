import type { Span } from './chunks';

type UploadState =
  /** Added, to be sent when the editor says so. */
  | 'ready'
  /** Waits its turn. */
  | 'queued'
  | 'sending'
  | 'finishing'
  /** For the connection, or for a server that is busy. */
  | 'waiting'
  | 'error';

/** What the server knows of an upload. */
export interface Remote {
  readonly id: string;
  /** What it still lacks. */
  missing: readonly Span[];
}

/** A file that an editor added. */
export interface UploadItem {
  readonly key: string;
  readonly file: File;
  /** Where it was filmed from. */
  boat: string | null;
  /** Chosen for this file, so that the choice for all leaves it alone. */
  ownBoat: boolean;
  state: UploadState;
  /** Bytes that the server holds. */
  sent: number;
  /** Why it stopped. */
  error: string;
  /** Kept, so that another try goes on where this one ended. */
  remote: Remote | null;
  isBusy: boolean;
  /** Seconds until the next try. */
  retryIn: number;
}

const ACTIVE: readonly UploadState[] = ['sending', 'finishing', 'waiting'];

/** It takes up one of the places for files that are sent side by side. */
export function isActive({ state }: UploadItem): boolean {
  return ACTIVE.includes(state);
}

/** Whoever leaves the page would break the upload off, and is warned. */
export function isUnderWay(item: UploadItem): boolean {
  return item.state === 'queued' || isActive(item);
}
