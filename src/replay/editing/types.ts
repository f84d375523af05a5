import type { ManualWindBody } from '#session/weather/manual';

declare module '../page' {
  interface ReplayPage {
    /** What an editor can do; none on a page that only shows. Made before all others that wait
     *  for the first picture. */
    editing?: Editing;
  }
}

/** What became of a write: `status` is the answer's, 0 without one. */
export interface Saved {
  ok: boolean;
  status: number;
}

/** An editor's writes. Each asks first where something disappears, says by itself what came of it, and puts back what
 *  could not be saved. */
interface Editing {
  /** The viewer may edit this session; `rightsChanged` tells when that changes. */
  readonly rights: boolean;
  /** Made-up names are never saved. */
  canRename(): boolean;
  /** For this session; an empty name gives the boat its own back. False when it was not saved. */
  rename(id: string, name: string): Promise<boolean>;
  /** `key` is one of `TYPE_CHOICES`. */
  saveType(id: string, key: string): Promise<boolean>;
  /** For everyone who watches the session. */
  hideBoat(id: string): Promise<void>;
  /** Fails when it was not saved. */
  showBoat(id: string): Promise<void>;
  readonly cuts: Cuts;
  readonly wind: WindEditing;
}

/** Where sailing begins and ends: a boat's own, or without an id the session's. */
export interface Cuts {
  /** The playhead to the whole second, where a cut would be set. */
  at(): number;
  format(ms: number): string;
  /** Why no cut can be set at the playhead; null when it can. */
  guard(kind: 'start' | 'end', id?: string): string | null;
  endHere(id?: string): Promise<void>;
  resetEnd(id?: string): Promise<void>;
  /** The service knows starts. */
  canStart(): boolean;
  startHere(id?: string): Promise<void>;
  resetStart(id?: string): Promise<void>;
  /** The moments to mark on the timeline: the session's own cuts and those of the viewer's boat. They change with
   *  `cutsChanged`, `rightsChanged` and `myBoatChanged`. */
  notches(): number[];
}

/** Takes hand-set values back from a moment on; null for the whole session. */
export interface ManualWindRemoval {
  clear: ('wind' | 'current')[];
  from_ms: number | null;
}

export interface WindEditing {
  save(body: ManualWindBody | ManualWindRemoval): Promise<Saved>;
  undo(): Promise<Saved>;
  canUndo(): boolean;
}
