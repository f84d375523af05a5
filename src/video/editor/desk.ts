import type { Clips } from '../clips/clips';
import type { Clip, VideoPage } from '../types';
import type { UploadQueue } from '../upload/queue';
import type { Edits } from './edits';
import type { Questions } from './questions';

/** What the rows of the editor's list work with. */
export interface Desk {
  clips: Clips;
  edits: Edits;
  uploads: UploadQueue;
  questions: Questions;
  page: VideoPage;
  /** The replay's moment. */
  clock: { readonly t: number };
  watch(clip: Clip): void;
  changed(): void;
}
