/*
 * Lets editors declare a video, send its pieces, ask what is missing and turn the whole into a
 * clip. Declaring makes a file of the full size and a record in the store; each piece is written
 * at its offset and then noted in the record's spans, so an interrupted upload can go on from its
 * gaps. Completing demands that no gap is left, reads the file's own facts and adds a clip under
 * the upload's id. The record stays afterwards, and whether an upload is done is told by the
 * clip's existence. Because requests overlap, the store's changes look at the record again instead
 * of relying on what was read earlier.
 */
import { randomBytes } from 'node:crypto';
import { type FileHandle, open, rm, truncate, writeFile } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { extname } from 'node:path';
import { timeFromName } from '#base/cameratime';
import { momentOrNull, number, queryNumber, text } from '../fields';
import { Refusal } from '../http';
import type { Call, Routes } from '../router';
import type { Session } from '../session/session';
import type { Sessions } from '../sessionstore/sessions';
import type { Clip, State, Upload } from '../state';
import type { Films } from './films';
import { type Media, readMedia } from './media';
import { boatOf, isDuring } from './routes';
import { gaps, lengthOf, withSpan } from './spans';

const LARGEST_FILE = 400_000_000;
const LARGEST_PIECE = 8 * 1024 * 1024;
const LONGEST_S = 300;
const KINDS = ['.mp4', '.mov', '.m4v', '.webm'];
const MOST_UNFINISHED = 20;
const UNFINISHED_KEPT_MS = 3 * 86_400_000;
const QUEUE_MS = 2000;
const WORK_MS = 8000;
/** A phone's main camera, degrees. */
const USUAL_FOV = 60;
/**
 * 14 hours, because time zones reach as far as UTC+14.
 */
const HALF_DAY_MIN = 14 * 60;

/** Takes videos in pieces, in any order, over as many connections as it needs. */
export function uploadRoutes(sessions: Sessions, films: Films): Routes {
  const { store } = sessions;

  const find = async (call: Call) => {
    const session = await sessions.openForEditor(call);
    const id = call.params.upload!;
    const upload = store.kept.uploads[id];
    // An upload of another session is answered like one that doesn't exist.
    if (upload?.session !== session.key) throw new Refusal(404, 'There is no such upload.');
    return { session, id, upload, file: await films.placeFor(fileOf(id, upload)) };
  };

  const forget = async (id: string) => {
    // The record goes first and the file after it, and only if the record was still unfinished: a
    // completed upload's file belongs to its clip.
    const upload = await store.change((state) => {
      // It may have been completed since it was looked at.
      const unfinished = doneOf(state, id) ? null : state.uploads[id];
      if (unfinished) delete state.uploads[id];
      return unfinished;
    });
    if (upload) await rm(await films.placeFor(fileOf(id, upload)), { force: true });
  };

  return {
    'POST /sessions/:session/videos/uploads': async (call) => {
      const session = await sessions.openForEditor(call);
      const asked = declared(session, await call.body());
      // Old leftovers of all sessions are cleared here, when somebody declares an upload, and not
      // by a timer.
      for (const [id, { declared_ms }] of Object.entries(store.kept.uploads)) {
        if (call.now - declared_ms > UNFINISHED_KEPT_MS && !doneOf(store.kept, id)) await forget(id);
      }
      const here = Object.entries(store.kept.uploads).filter(([, { session: key }]) => key === session.key);
      // Declaring the same file again finds its earlier record, to resume it or to learn that it
      // is done. If its clip was deleted, the file is taken as new and gets another id.
      const known = here.find(
        ([id, upload]) => isSame(upload, asked) && !session.edits.clips[id]?.deleted_ms,
      );
      // Resuming is allowed at the limit; only a new upload is refused.
      if (!known && here.filter(([id]) => !doneOf(store.kept, id)).length >= MOST_UNFINISHED) {
        throw new Refusal(429, 'Too many uploads of this session are unfinished.', { retry_after: 60 });
      }
      const id = known?.[0] ?? `v${randomBytes(9).toString('hex')}`;
      const upload = { ...asked, have: known?.[1].have ?? [] };
      if (!known) {
        // The file gets its full length at once, so that pieces can be written at any offset in
        // any order.
        const file = await films.placeFor(fileOf(id, upload));
        await writeFile(file, '');
        await truncate(file, upload.bytes);
      }
      // The spans are taken from the record as it is now, since a piece may have arrived
      // meanwhile. The rest comes from the new declaration, so a resumed upload takes the boat
      // chosen last and its three days start again.
      await store.change(({ uploads }) => {
        uploads[id] = { ...upload, have: uploads[id]?.have ?? [] };
      });
      return { upload_id: id, ...progressOf(upload), done: doneOf(store.kept, id) };
    },

    'PUT /sessions/:session/videos/uploads/:upload': async (call) => {
      const { id, upload, file } = await find(call);
      const from = queryNumber(call.query, 'offset', { high: upload.bytes - 1 });
      const length = Number(call.stream.headers['content-length']);
      // Written this way round, the test also catches NaN, which a missing header gives.
      if (!(length > 0)) throw new Refusal(411, 'Say how long the piece is.');
      if (length > LARGEST_PIECE) throw new Refusal(413, 'The piece is too large.');
      if (from + length > upload.bytes) throw new Refusal(422, 'The piece goes past the end of the file.');
      // `r+` keeps the pieces that are already there, where `w` would empty the file.
      const handle = await open(file, 'r+');
      const arrived = await receive(call.stream, handle, from).finally(() => handle.close());
      // Only bytes already written are noted. If 3000 of 8000 bytes arrive at offset 1000, the
      // span is [1000, 4000] and the rest stays missing. Merging inside the change keeps pieces
      // from parallel connections from overwriting each other's spans.
      return progressOf(
        await store.change(({ uploads }) => {
          const kept = uploads[id];
          if (!kept) throw new Refusal(404, 'There is no such upload.');
          kept.have = withSpan(kept.have, [from, from + arrived]);
          return kept;
        }),
      );
    },

    'GET /sessions/:session/videos/uploads/:upload': async (call) => {
      const { id, upload } = await find(call);
      return { ...progressOf(upload), done: doneOf(store.kept, id) };
    },

    'POST /sessions/:session/videos/uploads/:upload/complete': async (call) => {
      const { session, id, upload, file } = await find(call);
      const { missing } = progressOf(upload);
      if (missing.length) throw new Refusal(409, 'Some of the file is missing.', { missing });
      // Completing twice is no error: the second call skips the work and answers the same id.
      if (!doneOf(store.kept, id)) {
        const clip = clipOf(session, id, upload, await readMedia(file));
        await sessions.change(session, ({ clips }) => {
          // Reading the file took time, in which the upload may have been forgotten or completed
          // by another request. A clip that exists by now is kept, with whatever editors did to
          // it.
          if (!store.kept.uploads[id]) throw new Refusal(404, 'There is no such upload.');
          clips[id] ??= clip;
        });
      }
      return { video_id: id };
    },

    'DELETE /sessions/:session/videos/uploads/:upload': async (call) => {
      const { id } = await find(call);
      if (doneOf(store.kept, id)) throw new Refusal(409, 'This upload is complete.');
      await forget(id);
      return { ok: true };
    },
  };
}

function declared(session: Session, body: Record<string, unknown>): Upload {
  const name = text(body, 'name', 255);
  if (!KINDS.includes(extname(name).toLowerCase())) {
    throw new Refusal(415, 'Only .mp4, .mov, .m4v and .webm videos can be added.');
  }
  return {
    session: session.key,
    name,
    bytes: Math.floor(number(body, 'bytes', 1, LARGEST_FILE)),
    last_modified_ms: momentOrNull(body, 'last_modified_ms'),
    tz_offset_min: number(body, 'tz_offset_min', -HALF_DAY_MIN, HALF_DAY_MIN),
    boat: boatOf(session, text(body, 'boat_id', 64)),
    declared_ms: session.now,
    have: [],
  };
}

/**
 * The boat isn't compared, so picking another one doesn't start the upload anew.
 */
function isSame(a: Upload, b: Upload): boolean {
  return a.name === b.name && a.bytes === b.bytes && a.last_modified_ms === b.last_modified_ms;
}

/**
 * Names on disk come from the id, so two files of the same name don't collide: Race.MP4 is stored
 * as the id plus .mp4.
 */
function fileOf(id: string, { name }: Upload): string {
  return id + extname(name).toLowerCase();
}

/**
 * With [0, 100] and [150, 200] of 300 bytes, [100, 150] and [200, 300] are missing and 150 are
 * received.
 */
function progressOf({ have, bytes }: Upload) {
  return { missing: gaps(have, bytes), received_bytes: lengthOf(have) };
}

/** The clip that an upload has become, in whichever session it was declared to. */
function doneOf({ uploads, edits }: Readonly<State>, id: string) {
  const session = uploads[id]?.session ?? '';
  // A deleted clip counts as well, since its entry remains; so forget leaves alone the file that
  // restoring would need.
  return edits[session]?.clips[id] ? { video_id: id } : null;
}

/** Writes what comes in, and answers how much that was: a connection that breaks leaves what it brought. */
async function receive(stream: IncomingMessage, file: FileHandle, from: number): Promise<number> {
  let arrived = 0;
  try {
    // A failed write leaves this loop early. Without the option that would destroy the request,
    // and the refusal could no longer be told from a broken connection below.
    for await (const piece of stream.iterator({ destroyOnReturn: false })) {
      await file.write(piece, 0, piece.length, from + arrived);
      arrived += piece.length;
    }
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOSPC') throw new Refusal(507, 'The disk is full.');
    // A destroyed stream means that the sender has gone, so what was written still counts. Other
    // errors are passed on.
    if (!stream.destroyed) throw error;
  }
  return arrived;
}

/** A clip as it is made of a whole file: its moment is in the file's name, in the file, or somebody has to say it. */
function clipOf(session: Session, id: string, upload: Upload, media: Media | null): Clip {
  const { name, tz_offset_min, last_modified_ms, boat } = upload;
  const dur_s = media?.dur_s ?? 0;
  // A file is taken to be last changed when filming ended, so the length is subtracted: changed at
  // 1,000,000 ms and 30 s long, it began at 970,000.
  const saved = last_modified_ms === null ? null : last_modified_ms - dur_s * 1000;
  // The first source that gives a moment decides. If that lies outside the session, the later ones
  // aren't tried and the clip is left without a moment.
  const began = timeFromName(name, tz_offset_min) ?? media?.began_ms ?? saved;
  const isPlaced = began !== null && isDuring(session, began);
  // An unreadable or overlong video still becomes a clip, marked as failed, so that editors see
  // why. Exactly 300 s passes.
  const trouble = !media
    ? 'this is no video that can be read'
    : dur_s > LONGEST_S
      ? 'longer than 5 minutes'
      : '';
  return {
    name,
    file: fileOf(id, upload),
    isRecorded: false,
    poster: null,
    boat,
    t0_ms: isPlaced ? began : null,
    dur_s,
    hfov_deg: USUAL_FOV,
    w: media?.w ?? 0,
    h: media?.h ?? 0,
    has_audio: !!media?.silence.length,
    whistles: [],
    error: trouble || (isPlaced ? '' : 'The time in the file is outside this session.'),
    failed: !!trouble,
    work: { from_ms: session.now, waits_ms: QUEUE_MS, takes_ms: WORK_MS },
    silenced_ms: null,
    hidden: false,
    deleted_ms: null,
    before: null,
  };
}
