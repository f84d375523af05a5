import { open } from 'node:fs/promises';
import { readMp4 } from './media/mp4';
import { readWebm } from './media/webm';

/** What a video file says about itself. */
export interface Media {
  dur_s: number;
  w: number;
  h: number;
  /** When the camera says that it began, epoch ms. */
  began_ms: number | null;
  /** Bytes that turn the sound tracks' heads into filling, so that nothing plays them. */
  silence: { at: number; bytes: readonly number[] }[];
}

/** Reads part of a file; less than asked for at its end. */
export type ReadBytes = (at: number, length: number) => Promise<Buffer>;

/** Null for a file that is no video, or one that doesn't say how long it is. */
export async function readMedia(file: string): Promise<Media | null> {
  const handle = await open(file);
  try {
    const read: ReadBytes = async (at, length) => {
      const buffer = Buffer.alloc(length);
      const { bytesRead } = await handle.read(buffer, 0, length, at);
      return buffer.subarray(0, bytesRead);
    };
    const media = (await readMp4(read)) ?? (await readWebm(read));
    return media && media.dur_s > 0 && media.w > 0 ? media : null;
  } catch (error) {
    // A head that points past its own end.
    if (error instanceof RangeError) return null;
    throw error;
  } finally {
    await handle.close();
  }
}

export async function silence(file: string): Promise<void> {
  const media = await readMedia(file);
  const handle = await open(file, 'r+');
  try {
    for (const { at, bytes } of media?.silence ?? []) {
      await handle.write(Buffer.from(bytes), 0, bytes.length, at);
    }
  } finally {
    await handle.close();
  }
}
