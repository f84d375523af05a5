/*
 * Turns the service's loosely typed JSON into the clips and camera samples that the other modules
 * rely on. `parseClipList` takes the answer apart and hands each row to `parseClip`, which fills
 * gaps with defaults. Entries that lack what identifies or places them become null, and `flatMap`
 * with an empty array leaves them out.
 */
import { isRecord } from '#base/checks';
import { finiteNumber } from '#base/numbers';
import type { CameraSample, Clip, ClipStatus, ClipWhistle, InViewSpan } from '../types';

/** The session's clips as one viewer may know them. */
export interface ClipList {
  rows: Clip[];
  /** The viewer may add clips and edit them. */
  canAdd: boolean;
  locked: number;
  reason: string;
  retentionDays: number;
}

type Row = Readonly<Record<string, unknown>>;

/**
 * Typed as plain strings so that `includes` takes any text, while `satisfies` still has each entry
 * checked against ClipStatus.
 */
const KNOWN: readonly string[] = [
  'ready',
  'queued',
  'processing',
  'needs_time',
  'failed',
  'review',
  'deleted',
] satisfies ClipStatus[];
/** A phone's main camera. */
const USUAL_FOV = 60;
/**
 * Days, for an answer that gives no number; a 0 that was sent is kept.
 */
const USUAL_RETENTION = 60;
/**
 * Second, latitude, longitude, azimuth, elevation, roll and confidence, in the order in which
 * `poseAt` reads them.
 */
const SAMPLE_LENGTH = 7;

export function parseClipList(answer: unknown): ClipList {
  const list = isRecord(answer) ? answer : {};
  return {
    rows: rowsOf(list.videos).flatMap((row) => parseClip(row) ?? []),
    canAdd: !!list.can_add,
    locked: Math.trunc(finiteNumber(list.locked) ?? 0),
    reason: textOf(list.reason) ?? '',
    retentionDays: Math.trunc(finiteNumber(list.retention_days) ?? USUAL_RETENTION),
  };
}

/**
 * Only the id is required. A field of view of 0 also falls back to USUAL_FOV, through `||`, and a
 * negative length becomes 0, which keeps the clip from being played.
 */
function parseClip(row: Row): Clip | null {
  const id = textOf(row.id);
  if (!id) return null;
  return {
    id,
    boat: textOf(row.boat),
    t0_ms: finiteNumber(row.t0_ms),
    dur_s: Math.max(0, finiteNumber(row.dur_s) ?? 0),
    hfov_deg: finiteNumber(row.hfov_deg) || USUAL_FOV,
    in_view: rowsOf(row.in_view).flatMap((span) => parseSpan(span) ?? []),
    url: textOf(row.url),
    url_exp_ms: finiteNumber(row.url_exp_ms),
    poster: textOf(row.poster),
    w: finiteNumber(row.w) ?? 0,
    h: finiteNumber(row.h) ?? 0,
    name: textOf(row.name) ?? '',
    status: statusOf(row.status),
    progress: finiteNumber(row.progress) ?? 0,
    error: textOf(row.error) ?? '',
    hidden: !!row.hidden,
    has_audio: !!row.has_audio,
    whistles: rowsOf(row.whistles).flatMap((whistle) => parseWhistle(whistle) ?? []),
    audio_removing: !!row.audio_removing,
    can_undo: !!row.can_undo,
    perm_names: Array.isArray(row.perm_names) ? row.perm_names.flatMap((name) => textOf(name) ?? []) : [],
  };
}

/** The camera's track, or null where it says nothing. */
export function parseSamples(answer: unknown): CameraSample[] | null {
  const samples = isRecord(answer) && Array.isArray(answer.samples) ? answer.samples.filter(isSample) : [];
  // An empty track becomes null, so `ClipPoses.at` answers false for it.
  return samples.length ? samples : null;
}

/**
 * Longer samples pass too, but one value that isn't a finite number rejects the whole sample.
 */
function isSample(sample: unknown): sample is CameraSample {
  return Array.isArray(sample) && sample.length >= SAMPLE_LENGTH && sample.every(Number.isFinite);
}

function parseSpan({ boat, from, to }: Row): InViewSpan | null {
  const id = textOf(boat);
  return id ? { boat: id, from: finiteNumber(from) ?? 0, to: finiteNumber(to) ?? 0 } : null;
}

/**
 * Compared with null, so a whistle at 0 ms is kept.
 */
function parseWhistle({ t_ms, dur_s, conf }: Row): ClipWhistle | null {
  const at = finiteNumber(t_ms);
  return at === null ? null : { t_ms: at, dur_s: finiteNumber(dur_s) ?? 0, conf: finiteNumber(conf) ?? 0 };
}

/**
 * No status means ready. One that isn't in KNOWN becomes `other`, which counts neither as playable
 * nor as worked on.
 */
function statusOf(status: unknown): ClipStatus {
  if (!status) return 'ready';
  return KNOWN.includes(String(status)) ? (status as ClipStatus) : 'other';
}

function rowsOf(list: unknown): Row[] {
  return Array.isArray(list) ? list.filter(isRecord) : [];
}

/**
 * Empty text counts as missing, so callers need only test for null.
 */
function textOf(value: unknown): string | null {
  return typeof value === 'string' && value ? value : null;
}
