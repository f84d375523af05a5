/*
 * Gathers the same facts as the MP4 reader from the first 256 KiB of a WebM file; what lies beyond
 * counts as absent. One parser cuts bytes into a flat list of elements, and a deeper level is cut
 * only when an element is looked into. Elements know their place in the file, so that a sound
 * track's one-byte id can be overwritten there.
 */
import type { Media, ReadBytes } from '../media';

interface Element {
  id: number;
  at: number;
  bodyAt: number;
  body: Buffer;
}

/** The head stands before the pictures, and is small. */
const HEAD_BYTES = 256 * 1024;
const FILE = 0x1a45dfa3;
const SEGMENT = 0x18538067;
const INFO = 0x1549a966;
const TICK = 0x2ad7b1;
const DURATION = 0x4489;
const DATE = 0x4461;
const TRACKS = 0x1654ae6b;
const TRACK = 0xae;
const KIND = 0x83;
const PICTURE = 0xe0;
const WIDTH = 0xb0;
const HEIGHT = 0xba;
const FILLING = 0xec;
const USUAL_TICK_NS = 1_000_000;
const SINCE_2001_MS = Date.UTC(2001, 0, 1);
const SOUND = 2;

export async function readWebm(read: ReadBytes): Promise<Media | null> {
  const head = elementsIn(await read(0, HEAD_BYTES));
  if (head[0]?.id !== FILE) return null;
  const parts = inside(head, SEGMENT);
  const info = inside(parts, INFO);
  const tracks = inside(parts, TRACKS).filter(({ id }) => id === TRACK);
  // `inside` opens the first element with an id, so each track is passed in a list of its own to
  // get at its fields.
  const picture = tracks.map((track) => inside([track], TRACK)).find((fields) => find(fields, PICTURE));
  const shape = inside(picture ?? [], PICTURE);
  // A missing or zero tick falls back to a millisecond: 5000 ticks of 1,000,000 ns make 5 s.
  const tick = wholeOf(find(info, TICK)) || USUAL_TICK_NS;
  const date = find(info, DATE);
  return {
    dur_s: (realOf(find(info, DURATION)) * tick) / 1e9,
    w: wholeOf(find(shape, WIDTH)),
    h: wholeOf(find(shape, HEIGHT)),
    began_ms: date ? SINCE_2001_MS + Number(date.body.readBigInt64BE(0)) / 1e6 : null,
    silence: tracks
      .filter((track) => wholeOf(find(inside([track], TRACK), KIND)) === SOUND)
      .map(({ at }) => ({ at, bytes: [FILLING] })),
  };
}

function find(elements: readonly Element[], id: number): Element | undefined {
  return elements.find((element) => element.id === id);
}

function inside(elements: readonly Element[], id: number): Element[] {
  const element = find(elements, id);
  return element ? elementsIn(element.body, element.bodyAt) : [];
}

function elementsIn(bytes: Buffer, start = 0): Element[] {
  const elements: Element[] = [];
  for (let at = 0; at < bytes.length; ) {
    // The first byte's leading zero bits tell the length: 0x1a has three, so its id takes 4 bytes.
    // A zero byte gives 9, beyond both limits below, and parsing stops.
    const idLength = Math.clz32(bytes[at]!) - 23;
    const sizeLength = Math.clz32(bytes[at + idLength] ?? 0) - 23;
    const from = at + idLength + sizeLength;
    if (idLength > 4 || sizeLength > 8 || from > bytes.length) break;
    // The marker bit has to be taken off: 0x82 is 130 - 128 = 2. With all other bits set, as in
    // 0xff, the length is unknown and the body takes the remaining bytes.
    const size = numberAt(bytes, at + idLength, sizeLength) - 2 ** (7 * sizeLength);
    const isOpen = size === 2 ** (7 * sizeLength) - 1;
    const to = isOpen ? bytes.length : from + size;
    elements.push({
      id: numberAt(bytes, at, idLength),
      at: start + at,
      bodyAt: start + from,
      body: bytes.subarray(from, to),
    });
    at = to;
  }
  return elements;
}

function numberAt(bytes: Buffer, at: number, length: number): number {
  let value = 0;
  for (let i = 0; i < length; i++) value = value * 256 + bytes[at + i]!;
  return value;
}

function wholeOf(element: Element | undefined): number {
  return element ? numberAt(element.body, 0, element.body.length) : 0;
}

/**
 * Four bytes are a float, other lengths are read as a double. Too short a body throws a
 * RangeError, which readMedia turns into null.
 */
function realOf(element: Element | undefined): number {
  if (!element) return 0;
  return element.body.length === 4 ? element.body.readFloatBE(0) : element.body.readDoubleBE(0);
}
