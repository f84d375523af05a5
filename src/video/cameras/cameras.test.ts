import { expect, test } from 'vitest';
import { parseClipList } from '../clips/record';
import type { PlayableClip } from '../types';
import { ActiveCameras } from './active';
import { CamerasOnMap } from './onmap';

const clip = (id: string, t0_ms: number, rest = {}) =>
  parseClipList({ videos: [{ id, t0_ms, dur_s: 10, url: '/a.mp4', ...rest }] }).rows[0] as PlayableClip;

const poses = {
  ensure() {},
  at: ({ id }: PlayableClip, _second: number, result: object) => {
    Object.assign(result, { lat: 0, lon: Number(id), az: 0, el: 0, roll: 0, conf: 1 });
    // False means no pose, so this clip yields no camera.
    return id !== 'unknown';
  },
};
const projector = { toXZ: (lat: number, lon: number): [number, number] => [lon, -lat] };

function at(clips: readonly PlayableClip[], t: number) {
  // A new instance each time, as `update` refills the list it has handed out.
  const cameras = new ActiveCameras(poses, projector);
  cameras.update(clips, t, 'mine');
  return cameras.list;
}

test('a camera fades in before its clip, and goes with it', () => {
  const clips = [clip('1', 100_000)];
  // The lead is 3000 ms: at 98,500 half of it is over, so 0.25 + 0.75 × 0.5 = 0.625.
  const seen = [96_999, 97_000, 98_500, 100_000, 110_000, 110_001].map(
    (t) => at(clips, t)[0] && [at(clips, t)[0]!.opacity, at(clips, t)[0]!.second],
  );
  expect(seen).toEqual([undefined, [0.25, 0], [0.625, 0], [1, 0], [1, 10], undefined]);
});

test('of many cameras the latest are drawn, and those with my boat in view stand out', () => {
  const inView = { in_view: [{ boat: 'mine', from: 2, to: 4 }] };
  const clips = ['unknown', '1', '2', '3', '4'].map((id, i) => clip(id, i * 100, id === '3' ? inView : {}));
  // Four at most, counted from the latest start, so the first clip drops out. Clip 3 is at second
  // 2.7, within 2 to 4.
  expect(at(clips, 3000).map(({ clip: { id }, isMine }) => [id, isMine])).toEqual([
    ['1', false],
    ['2', false],
    ['3', true],
    ['4', false],
  ]);
  // Now it is at second 4.7, past the boat's time in view.
  expect(at(clips, 5000).some(({ isMine }) => isMine)).toBe(false);
  expect(at(clips.slice(0, 2), 3000)).toHaveLength(1);
});

test('the nearest camera on the map takes a tap close to it', () => {
  const map = new CamerasOnMap(at([clip('100', 0), clip('110', 0)], 1000));
  // A tap 14 away still hits, one 15 away misses.
  expect([85, 104, 106, 124, 125].map((x) => map.clipAt(x, 0)?.id)).toEqual([
    undefined,
    '100',
    '110',
    '110',
    undefined,
  ]);
});
