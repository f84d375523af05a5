/*
 * Turns a session's clips into the rows that a reader gets, and decides who may watch. Editors
 * receive every clip that isn't deleted; others receive the ready ones that aren't hidden, or just
 * their number and a reason if they may not watch. Status and progress are worked out from the
 * clip's stored times and the session's clock at each request, so nothing has to update a clip
 * when its work ends.
 */
import { isMember, mayEdit, type Reader } from '../reader';
import type { Session } from '../session/session';
import type { Clip } from '../state';
import { fixesOf, inView, placeAt } from './camera';
import type { Films } from './films';
import { clipsOf } from './recorded';

/** A deleted clip can be restored for this long. */
export const KEPT_DAYS = 60;
/** Taking the sound out of a clip takes this long. */
const SILENCING_MS = 5000;
const BLAST_S = 0.9;

type Status = 'queued' | 'processing' | 'failed' | 'needs_time' | 'review' | 'ready';

/** GET /videos: the clips that a reader may know of. Only editors hear of those that aren't ready, or hidden. */
export function clipList(session: Session, reader: Reader, films: Films) {
  const clips = Object.entries(clipsOf(session)).filter(([, clip]) => clip.deleted_ms === null);
  const mayAdd = mayEdit(reader, session.entry);
  const common = { can_add: mayAdd, retention_days: KEPT_DAYS };
  if (mayAdd) {
    return { videos: clips.map(([id, clip]) => rowOf(session, id, clip, films)), locked: 0, ...common };
  }
  const shown = clips.filter(([, clip]) => !clip.hidden && statusOf(session, clip) === 'ready');
  if (!mayWatch(session, reader)) {
    const reason = reader.user ? 'not_member' : 'sign_in';
    return { videos: [], locked: shown.length, reason, ...common };
  }
  return { videos: shown.map(([id, clip]) => rowOf(session, id, clip, films)), locked: 0, ...common };
}

export function mayWatch({ entry }: Session, reader: Reader): boolean {
  // A reader who came by a share is refused even where the clips are for everybody.
  return !reader.share && (entry.clips === 'everybody' || isMember(reader, entry));
}

export function statusOf(session: Session, clip: Clip): Status {
  const { work, failed, boat, t0_ms } = clip;
  // The order matters: work hides everything else until its time is over, so even a failed upload
  // is first queued and processing. Waiting 2000 ms and taking 8000, it shows as failed from
  // 10,000 ms on.
  if (work && session.now < work.from_ms + work.waits_ms) return 'queued';
  if (work && progressOf(session, clip) < 100) return 'processing';
  if (failed) return 'failed';
  if (t0_ms === null) return 'needs_time';
  // Without its boat's track nobody knows where the camera was.
  return placeAt(fixesOf(session, boat), t0_ms - session.start) ? 'ready' : 'review';
}

function progressOf({ now }: Session, { work }: Clip): number {
  // Rounding down keeps this below 100 until the full time has passed: 7999 of 8000 ms give 99.
  return work ? Math.floor((100 * (now - work.from_ms - work.waits_ms)) / work.takes_ms) : 100;
}

function rowOf(session: Session, id: string, clip: Clip, films: Films) {
  const { now } = session;
  const { name, boat, t0_ms, dur_s, hfov_deg, w, h, error, hidden, poster, silenced_ms } = clip;
  const film = films.addressOf(clip, clip.file, now);
  // Whistles go as soon as the sound's removal is asked for, while has_audio holds on until
  // isSilent. They also need the clip's moment, as rows give them in epoch time: 12.5 s becomes
  // t0_ms + 12,500.
  const whistles = silenced_ms === null && t0_ms !== null ? clip.whistles : [];
  return {
    id,
    boat,
    t0_ms,
    dur_s,
    hfov_deg,
    w,
    h,
    name,
    error,
    hidden,
    status: statusOf(session, clip),
    progress: progressOf(session, clip),
    in_view: inView(session, id, clip),
    ...(clip.failed ? {} : { url: film.url, url_exp_ms: film.until }),
    ...(poster ? { poster: films.addressOf(clip, poster, now).url } : {}),
    has_audio: clip.has_audio && !isSilent(clip, now),
    audio_removing: silenced_ms !== null && !isSilent(clip, now),
    whistles: whistles.map((second) => ({ t_ms: t0_ms! + second * 1000, dur_s: BLAST_S, conf: 0.9 })),
    can_undo: clip.before !== null,
    perm_names: [],
  };
}

function isSilent({ silenced_ms }: Clip, now: number): boolean {
  return silenced_ms !== null && now >= silenced_ms + SILENCING_MS;
}
