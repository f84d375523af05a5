/*
 * Runs inside a browser page and returns one row of renderer counts for each venue of the index.
 * The venues follow each other in one scene, so each must be disposed before the next is counted,
 * or its geometries would be taken for part of the next one's start.
 */
import { makeProjector } from '#base/geo';
import { createScene } from '#world/scene/scene';
import { readIndex } from '#world/venue/files';
import { buildVenue } from '#world/venue/venue';

/** Draws every shipped venue in turn and counts what the graphics card holds before, with and after each. */
async function countMemory() {
  const canvas = document.createElement('canvas');
  document.body.append(canvas);
  const { renderer, scene, camera, resize, render } = createScene(canvas);
  // Drawing is what brings new geometries to the card, and the spread copies counters that the
  // renderer goes on changing.
  const count = () => {
    render(0);
    return { ...renderer.info.memory, programs: renderer.info.programs!.length };
  };
  resize();
  camera.position.set(0, 300, 0);
  const rows = [];
  for (const entry of await readIndex('./venues/')) {
    const before = count();
    const proj = makeProjector(...entry.center);
    const noOutline = { json: () => Promise.resolve(null as never) };
    const venue = await buildVenue(noOutline, proj, scene, entry.center, { entry });
    const during = count();
    const { calls } = renderer.info.render;
    venue.dispose();
    rows.push({ id: entry.id, isBuilt: venue.venue !== null, before, during, after: count(), calls });
  }
  return rows;
}

declare global {
  interface Window {
    countMemory: typeof countMemory;
  }
}

window.countMemory = countMemory;
