import { expect, test } from 'vitest';
import { makePhoneMesh } from './mesh';

test('a new picture is drawn when it is due, and uploaded once', () => {
  const canvas = { width: 540, height: 1170 } as HTMLCanvasElement;
  let drawnAt = -Infinity;
  const hud = {
    canvas,
    data: null,
    version: 0,
    due: (now: number) => now - drawnAt >= 200,
    draw(_data: unknown, now: number) {
      drawnAt = now;
      this.version++;
    },
  };
  const { update, texture } = makePhoneMesh(hud).userData;
  const uploads = [0, 100, 200, 300].map((now) => {
    // Setting `needsUpdate` raises a texture's `version` in three.js, so the difference counts
    // uploads.
    const before = texture.version;
    update(now);
    return texture.version - before;
  });
  expect(uploads).toEqual([1, 0, 1, 0]);
});
