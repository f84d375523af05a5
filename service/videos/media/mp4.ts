/*
 * Finds a video's length, picture size, starting moment and sound tracks in an MP4's boxes without
 * loading the pictures. It hops from one top-level box to the next until it meets the film's head,
 * then takes that whole into memory and cuts it into nested boxes. Places in the file are carried
 * along, because the caller overwrites bytes there.
 */
import type { Media, ReadBytes } from '../media';

interface Box {
  type: string;
  /** Where its name stands in the file. */
  nameAt: number;
  body: Buffer;
}

const LARGEST_HEAD = 32 * 1024 * 1024;
/** From the format's epoch, the start of 1904, to ours. */
const SINCE_1904_S = 2_082_844_800;
const FREE = [...Buffer.from('free')];

/** Reads the film's head, wherever in the file it stands. */
export async function readMp4(read: ReadBytes): Promise<Media | null> {
  const first = await read(0, 12);
  if (first.toString('latin1', 4, 8) !== 'ftyp') return null;
  for (let at = 0; ; ) {
    const head = await read(at, 16);
    if (head.length < 8) return null;
    const { size, skip } = sizeOf(head);
    if (head.toString('latin1', 4, 8) === 'moov') {
      return size <= LARGEST_HEAD ? filmOf(await read(at + skip, size - skip), at + skip) : null;
    }
    // A size smaller than the head would leave the walk inside that head, or, with a long size of
    // 0, in the same place forever.
    if (size < skip) return null;
    at += size;
  }
}

function filmOf(moov: Buffer, start: number): Media | null {
  const boxes = boxesIn(moov, start);
  const film = boxes.find(({ type }) => type === 'mvhd')?.body;
  if (!film) return null;
  // Version 1 stores times and length in 64 bits, which pushes the later fields back. A length of
  // 90,000 at 600 ticks a second is 150 s.
  const isLong = film[0] === 1;
  const began = isLong ? Number(film.readBigUInt64BE(4)) : film.readUInt32BE(4);
  const ticks = film.readUInt32BE(isLong ? 20 : 12);
  const length = isLong ? Number(film.readBigUInt64BE(24)) : film.readUInt32BE(16);
  const tracks = boxes.filter(({ type }) => type === 'trak').map(trackOf);
  const picture = tracks.find(({ kind }) => kind === 'vide');
  return {
    dur_s: length / ticks,
    w: picture?.w ?? 0,
    h: picture?.h ?? 0,
    began_ms: began > SINCE_1904_S ? (began - SINCE_1904_S) * 1000 : null,
    silence: tracks.filter(({ kind }) => kind === 'soun').map(({ nameAt }) => ({ at: nameAt, bytes: FREE })),
  };
}

/**
 * The nested boxes are cut without a start, so their nameAt counts from the track's body; only the
 * track's own is a place in the file.
 */
function trackOf({ nameAt, body }: Box) {
  const boxes = boxesIn(body);
  const head = boxes.find(({ type }) => type === 'tkhd')?.body;
  const media = boxesIn(boxes.find(({ type }) => type === 'mdia')?.body ?? Buffer.alloc(0));
  const kind = media.find(({ type }) => type === 'hdlr')?.body.toString('latin1', 8, 12);
  // The picture's size ends the track's head, in 16.16 fixed point.
  const size = (fromEnd: number) => (head ? head.readUInt32BE(head.length - fromEnd) >>> 16 : 0);
  return { nameAt, kind, w: size(8), h: size(4) };
}

function boxesIn(bytes: Buffer, start = 0): Box[] {
  const boxes: Box[] = [];
  for (let at = 0; at + 8 <= bytes.length; ) {
    const { size, skip } = sizeOf(bytes.subarray(at, at + 16));
    if (size < skip) break;
    const type = bytes.toString('latin1', at + 4, at + 8);
    boxes.push({ type, nameAt: start + at + 4, body: bytes.subarray(at + skip, at + size) });
    at += size;
  }
  return boxes;
}

/** A box's own length, and that of its head. */
function sizeOf(head: Buffer): { size: number; skip: number } {
  // A size of 1 means that the real one follows the name in 64 bits. 0 means that the box runs to
  // the end, which the huge number achieves because subarray stops there.
  const size = head.readUInt32BE(0);
  if (size === 1) return { size: Number(head.readBigUInt64BE(8)), skip: 16 };
  return { size: size || Number.MAX_SAFE_INTEGER, skip: 8 };
}
