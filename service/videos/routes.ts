/*
 * Answers requests to list clips, follow a clip's camera, and move, hide, silence, delete or
 * restore a clip. Every change but restoring goes through one wrapper, which finishes slow work
 * first and then alters a copy of the clip within the session's change. The altered clip is stored
 * whole among the session's edits, where it takes precedence over the recorded one of the same id.
 * Deleting only marks the clip, which is what makes restoring possible.
 */
import { parse } from 'node:path';
import { flag, number, onlyFields, text } from '../fields';
import { Refusal } from '../http';
import type { Call, Routes } from '../router';
import type { Session } from '../session/session';
import type { Sessions } from '../sessionstore/sessions';
import type { Clip } from '../state';
import { cameraOf } from './camera';
import type { Films } from './films';
import { silence } from './media';
import { clipsOf } from './recorded';
import { clipList, KEPT_DAYS, mayWatch, statusOf } from './rows';

const DAY = 86_400_000;
const HOUR_S = 3600;
/** How long somebody who deleted a clip is offered to take that back. */
const UNDO_S = 20;
/** For so long a clip is worked on after an editor has moved it. */
const PLACING_MS = 3000;

/** A session's clips, and what editors do with them. */
export function videoRoutes(sessions: Sessions, films: Films): Routes {
  /** A route that changes a clip: `prepare` does what takes time, then `what` changes the clip as it is by then. */
  const edit =
    (
      what: (clip: Clip, session: Session, body: Record<string, unknown>) => unknown,
      prepare?: (clip: Clip, session: Session) => Promise<void>,
    ) =>
    async (call: Call) => {
      const session = await sessions.openForEditor(call);
      const id = call.params.clip!;
      await prepare?.(findClip(session, id), session);
      const body = await call.body();
      let answer: unknown;
      await sessions.change(session, (edits) => {
        // The clip is looked up again in the edits at hand, since it may have changed while the
        // body arrived. Working on a clone means that a refusal thrown halfway leaves the kept
        // clip as it was.
        const clip = structuredClone(findClip({ ...session, edits }, id));
        answer = what(clip, session, body) ?? { ok: true };
        edits.clips[id] = clip;
      });
      return answer;
    };

  return {
    'GET /sessions/:session/videos': async (call) => clipList(await sessions.open(call), call.reader, films),

    'GET /sessions/:session/videos/:clip/pose': async (call) => {
      const session = await sessions.open(call);
      const id = call.params.clip!;
      const clip = findClip(session, id);
      // An unknown or deleted clip has already been answered with 404 here, whoever asks.
      if (!mayWatch(session, call.reader)) throw new Refusal(403, 'These videos are for club members.');
      return { samples: cameraOf(session, id, clip) };
    },

    'PATCH /sessions/:session/videos/:clip': edit((clip, session, body) => {
      requireAtRest(session, clip);
      move(clip, session, body);
      clip.error = '';
      // No job runs: the clip merely counts as processing until 3 s have passed, at 50 % after
      // 1500 ms. Until then requireAtRest refuses another move, an undo included.
      clip.work = { from_ms: session.now, waits_ms: 0, takes_ms: PLACING_MS };
    }),

    'POST /sessions/:session/videos/:clip/hide': edit((clip) => {
      clip.hidden = true;
    }),

    'POST /sessions/:session/videos/:clip/unhide': edit((clip) => {
      clip.hidden = false;
    }),

    'POST /sessions/:session/videos/:clip/audio/remove': edit(
      (clip, session) => {
        const file = silentName(clip);
        // The silent copy lies among the uploads, so a recorded clip too is looked for there from
        // now on. Its former file keeps the sound.
        Object.assign(clip, { file, isRecorded: false, silenced_ms: session.now });
      },
      async (clip, session) => {
        requireAtRest(session, clip);
        if (!clip.has_audio || clip.silenced_ms !== null) throw new Refusal(409, 'This video has no sound.');
        await silence(await films.copy(clip, silentName(clip)));
      },
    ),

    'DELETE /sessions/:session/videos/:clip': edit((clip, session) => {
      requireAtRest(session, clip);
      clip.deleted_ms = session.now;
      // A failed clip can't be restored, so no undo is offered for it.
      return clip.failed ? { soft: false } : { soft: true, undo_s: UNDO_S };
    }),

    'POST /sessions/:session/videos/:clip/restore': async (call) => {
      const session = await sessions.openForEditor(call);
      const id = call.params.clip!;
      // findClip would refuse a deleted clip, so this looks it up directly.
      const clip = clipsOf(session)[id];
      // The loose comparison covers both an unknown clip and one that isn't deleted. At exactly 60
      // days it is too late.
      const isKept = clip?.deleted_ms != null && !clip.failed && call.now - clip.deleted_ms < KEPT_DAYS * DAY;
      if (!isKept) throw new Refusal(404, 'There is no such deleted video.');
      await sessions.change(session, ({ clips }) => {
        clips[id] = { ...clip, deleted_ms: null };
      });
      return { ok: true };
    },
  };
}

function silentName({ file }: Clip): string {
  const { name, ext } = parse(file);
  return `${name}-silent${ext}`;
}

function findClip(session: Session, id: string): Clip {
  const clip = clipsOf(session)[id];
  if (!clip || clip.deleted_ms !== null) throw new Refusal(404, 'There is no such video.');
  return clip;
}

function requireAtRest(session: Session, clip: Clip): void {
  const status = statusOf(session, clip);
  if (status === 'queued' || status === 'processing') {
    throw new Refusal(409, 'This video is being worked on. Try again in a moment.');
  }
}

/** Another boat, another moment, or what it was before. */
function move(clip: Clip, session: Session, body: Record<string, unknown>): void {
  onlyFields(body, ['boat_id', 'undo', 'shift_s', 't0_ms']);
  // An empty body is refused here as well.
  if (Object.keys(body).length !== 1) throw new Refusal(422, 'One change at a time.');
  const now = { boat: clip.boat, t0_ms: clip.t0_ms };
  if ('undo' in body) {
    if (!flag(body, 'undo') || !clip.before) throw new Refusal(409, 'There is nothing to undo.');
    // Both boat and moment return, whichever was changed. Clearing `before` leaves a single step
    // of undo, with no way to redo it.
    Object.assign(clip, clip.before, { before: null });
    return;
  }
  // Set ahead of the checks below, which is harmless: if they refuse, the clone that carries it is
  // dropped.
  clip.before = now;
  if ('boat_id' in body) clip.boat = boatOf(session, text(body, 'boat_id', 64));
  else {
    // A shift of 1.5 adds 1500 ms. A clip without a moment is shifted from 0, the epoch, so it
    // needs t0_ms to get into a session of later years.
    const t0 =
      't0_ms' in body
        ? number(body, 't0_ms', 0, 8.64e15)
        : (clip.t0_ms ?? 0) + number(body, 'shift_s', -HOUR_S, HOUR_S) * 1000;
    if (!isDuring(session, t0)) throw new Refusal(422, 'That is outside this session.');
    clip.t0_ms = t0;
  }
}

export function boatOf(session: Session, id: string): string {
  if (!session.boats.some((boat) => boat.id === id)) throw new Refusal(422, 'There is no such boat.');
  return id;
}

/**
 * The end itself is outside. Uploads use the same test to decide whether a clip gets its moment.
 */
export function isDuring({ first, end }: Session, t: number): boolean {
  return t >= first && t < end;
}
