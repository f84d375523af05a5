import type { ConfirmText } from '#session/types';

/** The session on show. Times are epoch ms. */
interface ShownSession {
  id: string;
  name: string;
  start: number;
  end: number;
  /** It is on the water, and the page follows it. */
  live: boolean;
  boats: number;
}

/** A session that something is done to. */
export interface ChosenSession {
  id: string;
  name: string;
  start: number | null;
  boats: number | null;
}

/** What the page does for an editor of sessions. */
export interface EditorHost {
  shown(): ShownSession;
  /** The viewer may edit the session on show. */
  mayEdit(): boolean;
  /** Returns what takes the text off the screen again. */
  toast(text: string, ms?: number, action?: { label: string; run(): void }): () => void;
  confirm(text: ConfirmText): Promise<boolean>;
  /** Boats of the session on show whose phones send right now; null when it is not live. */
  sendingNow(): number | null;
  /** Another session's boats sail in the one on show now. */
  merged(): void;
  /** The session on show was stopped. */
  stopped(): void;
  /** The session on show was deleted: there is nothing left to stay for. */
  deleted(session: ChosenSession, byAdmin: boolean): void;
}
