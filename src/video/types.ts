/** Records of the video layer, spelled as the service sends them and checked once, where they arrive
 *  (`clips/record.ts`). A moment in `_ms` is epoch milliseconds, one in seconds counts from the clip's start. */

import type { BoatRole } from '#session/types';

/** What a phone or camera filmed during the session. */
export interface Clip {
  id: string;
  /** The boat that carried the camera. */
  boat: string | null;
  /** The replay's moment of the first frame; null while it isn't known. */
  t0_ms: number | null;
  /** 0 while it isn't known. */
  dur_s: number;
  /** The camera's horizontal field of view, degrees. */
  hfov_deg: number;
  in_view: readonly InViewSpan[];
  /** Signed address of the file; `Api.abs` makes it whole. Null where there is nothing to play. */
  url: string | null;
  /** When the signed address ends; null: never. */
  url_exp_ms: number | null;
  /** A still picture; its address is like `url`. */
  poster: string | null;
  /** The file's frame, pixels; 0 while it isn't known. */
  w: number;
  h: number;
  /** The uploaded file's name. */
  name: string;
  status: ClipStatus;
  /** Percent. */
  progress: number;
  error: string;
  /** An editor hid it from everybody. */
  hidden: boolean;
  has_audio: boolean;
  whistles: readonly ClipWhistle[];
  audio_removing: boolean;
  can_undo: boolean;
  /** People in it without video permission on the club roster. */
  perm_names: readonly string[];
}

export type ClipStatus =
  | 'ready'
  | 'queued'
  | 'processing'
  | 'needs_time'
  | 'failed'
  | 'review'
  | 'deleted'
  /** One that this page doesn't know: not to be played. */
  | 'other';

/** A clip that can be played and stands on the replay's clock. */
export interface PlayableClip extends Clip {
  t0_ms: number;
  url: string;
}

/** Seconds of the clip in which it shows a boat. */
export interface InViewSpan {
  boat: string;
  from: number;
  to: number;
}

export interface ClipWhistle {
  t_ms: number;
  dur_s: number;
  /** Higher is surer. */
  conf: number;
}

/** The camera at one second of its clip: bearing clockwise from true north, elevation and roll, in degrees. */
export interface CameraPose {
  lat: number;
  lon: number;
  /** 0 to under 360. */
  az: number;
  el: number;
  roll: number;
  conf: number;
}

/** [second of the clip, lat, lon, az, el, roll, conf], in rising order. */
export type CameraSample = readonly [number, number, number, number, number, number, number];

/** What the pieces of the video layer ask of the page that shows them. */
export interface VideoPage {
  /** Who reads and writes videos; empty on a shared link. */
  token(): string;
  /** The session's boats in their order, as the page names them. */
  roster(): readonly NamedBoat[];
  /** The id itself for a boat that is gone. */
  nameOf(boat: string): string;
  toast(text: string, ms?: number): void;
}

export interface NamedBoat {
  id: string;
  name: string;
  role: BoatRole;
}
