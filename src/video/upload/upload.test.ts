/*
 * Checks the upload's rules from planning pieces to cancelling. The pure functions run on tables
 * of inputs and expected answers, while `UploadRun` talks to a fake service that records the
 * methods asked of it.
 */
import { expect, test, vi } from 'vitest';
import { timeFromName } from '#base/cameratime';
import { VideoError, type VideoService } from '../clips/service';
import { chunkPlan } from './chunks';
import { fileProblem, zoneOffset } from './file';
import type { UploadItem } from './item';
import { UploadRun } from './run';
import { afterTrouble } from './trouble';

const MIB = 1024 * 1024;

test('what is missing goes out in pieces, and nothing else', () => {
  const plan = (size: number, ...missing: [number, number][]) =>
    chunkPlan(
      size * MIB,
      missing.map(([from, to]) => [from * MIB, to * MIB]),
    ).map(([from, to]) => [from / MIB, to / MIB]);
  expect(plan(20, [0, 20])).toEqual([
    [0, 8],
    [8, 16],
    [16, 20],
  ]);
  // Pieces start where a gap starts, not at multiples of 8, and a gap reaching past the file is
  // cut at its size: 25 becomes 20.
  expect(plan(20, [5, 9], [18, 25])).toEqual([
    [5, 9],
    [18, 20],
  ]);
  expect(plan(20)).toEqual([]);
});

// The offset is UTC minus local time in minutes, so -180 turns 12:34 into 09:34. February 30 rolls
// over to March 1, but month 13 and minute 60 give null.
test.each([
  ['PXL_20240615_123456789.mp4', 0, '2024-06-15T12:34:56.789Z'],
  ['PXL_20241315_120000.mp4', 0, null],
  ['DCIM/VID_20240615_123456.mp4', -180, '2024-06-15T09:34:56.000Z'],
  ['20240615-123456.mov', 0, '2024-06-15T12:34:56.000Z'],
  ['IMG_20240230_101010.mp4', 0, '2024-03-01T10:10:10.000Z'],
  ['IMG_20240615_236000.mp4', 0, null],
  ['VID_20240615_1234567.mp4', 0, null],
  ['MOV_0042.mp4', 0, null],
])('the moment in the name %s', (name, offset, moment) => {
  const time = timeFromName(name, offset);
  expect(time && new Date(time).toISOString()).toBe(moment);
});

test('the time in a name is read by the clock of its season, not of the day it was copied', () => {
  // A plain function, since an arrow would not receive the date as `this`. Month 6 is July, as
  // months count from 0.
  const offset = vi.spyOn(Date.prototype, 'getTimezoneOffset').mockImplementation(function (this: Date) {
    return this.getUTCMonth() === 6 ? -180 : -120;
  });
  const lastModified = Date.UTC(2026, 11, 25);
  expect(zoneOffset(new File([], 'VID_20260711_184500.mp4', { lastModified }))).toBe(-180);
  expect(zoneOffset(new File([], 'MOV_0042.mp4', { lastModified }))).toBe(-120);
  offset.mockRestore();
});

// The limit itself still passes; one byte more is refused.
test.each([
  ['clip.MOV', 400_000_000, null],
  ['clip.mp4', 400_000_001, 'Too large: 400 MB at most'],
  ['clip.mp4', 0, 'The file is empty'],
  ['clip.avi', 5, 'Only .mp4, .mov, .m4v and .webm videos can be added'],
])('whether %s of %i bytes can be offered', (name, size, problem) => {
  expect(fileProblem({ name, size } as File)).toBe(problem);
});

test('which troubles are waited out, and which end an upload', () => {
  const after = (status: number, answer = {}, isDeclared = true) =>
    afterTrouble(new VideoError(status, answer), isDeclared);
  expect(afterTrouble(new TypeError('Failed to fetch'), true)).toEqual({ how: 'wait', isBusy: false });
  expect([408, 429, 503, 507].map((status) => after(status))).toEqual(
    [false, true, false, true].map((isBusy) => ({ how: 'wait', isBusy })),
  );
  expect(after(409, { missing: [[3, 5]] })).toEqual({ how: 'send', missing: [[3, 5]] });
  // A 404 means a lost upload only if one had been declared; before that it ends the attempt.
  expect([after(404).how, after(404, {}, false).how]).toEqual(['declare', 'stop']);
  // Without missing spans a 409 stops the upload, unlike the one above.
  expect([403, 409, 415].map((status) => after(status).how)).toEqual(['stop', 'stop', 'stop']);
});

test('a video that is whole when its upload is cancelled counts as arrived', async () => {
  const sendAndCancel = async (complete: () => Promise<object>) => {
    const asked: string[] = [];
    const service = {
      async send(method: string, path: string) {
        asked.push(method);
        if (method === 'DELETE') throw new VideoError(409, {});
        // Nothing is missing, so no PUT goes out and the run moves straight on to `/complete`.
        if (!path.endsWith('/complete')) return { upload_id: 'a', missing: [] };
        // Fires while `/complete` is still pending, as its answer takes 10 ms.
        setTimeout(() => run.cancel());
        return complete();
      },
    } as unknown as VideoService;
    const item = { file: new File(['film'], 'clip.mp4'), remote: null } as UploadItem;
    const run = new UploadRun(item, service, () => {});
    return [await run.send(), asked];
  };
  const later = () => new Promise((resolve) => setTimeout(resolve, 10));
  // The answer names the video, so `send` returns true despite the cancel and asks for no DELETE.
  expect(await sendAndCancel(() => later().then(() => ({ video_id: 'v' })))).toEqual([
    true,
    ['POST', 'POST'],
  ]);
  const lost = async () => {
    await later();
    throw new TypeError('Failed to fetch');
  };
  // The failed request leaves the outcome open, so the run sends DELETE, and its 409 tells that
  // the video was already made.
  expect(await sendAndCancel(lost)).toEqual([true, ['POST', 'POST', 'DELETE']]);
});
