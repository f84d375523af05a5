/*
 * Gives the test page three functions that draw venues, fleets and races and return the renderer's
 * counts, so that things left on the graphics card show up as numbers. Venues and fleets are
 * counted before, with and after; races give one row each, taken while the race is shown. The
 * counting always draws first, because geometries and textures reach the card by being drawn.
 */
import { makeProjector } from '#base/geo';
import { Race } from '#race/sim/race';
import { openWater } from '#race/sim/watermap';
import { World } from '#race/world/world';
import type { ModelKey, Pose, RosterEntry } from '#session/types';
import { Fleet } from '#world/fleet/boats';
import { createScene, type View } from '#world/scene/scene';
import { readIndex } from '#world/venue/files';
import { buildVenue } from '#world/venue/venue';

const CLASSES: ModelKey[] = ['optimist', 'ilca', 'keelboat', 'motorboat', 'buoy'];

/** What the graphics card holds before, with and after a thing. */
interface Memory {
  before: object;
  during: { geometries: number; textures: number };
  after: object;
}

/** Draws every shipped venue in turn. */
async function countVenues() {
  const view = openView();
  const rows = [];
  for (const entry of await readIndex('./venues/')) {
    const before = count(view);
    const proj = makeProjector(...entry.center);
    const noOutline = { json: () => Promise.resolve(null as never) };
    const venue = await buildVenue(noOutline, proj, view.scene, entry.center, { entry });
    const during = count(view);
    // Read before the venue is disposed, as the next count draws without it.
    const { calls } = view.renderer.info.render;
    venue.dispose();
    rows.push({ id: entry.id, isBuilt: venue.venue !== null, before, during, after: count(view), calls });
  }
  return rows;
}

/** Draws one fleet after another; the first leaves behind what all fleets share. */
async function countFleets(): Promise<Memory> {
  const view = openView();
  await showFleet(view);
  const before = count(view);
  const during = await showFleet(view);
  return { before, during, after: count(view) };
}

async function showFleet(view: View) {
  // Ten boats go twice through the five classes, so each model is used by more than one boat.
  const roster = Array.from({ length: 10 }, (_, i) => rosterEntry(i));
  const pose: Pose = { x: 0, z: 0, hdg: 0, cog: 0, sog: 2, heel: 5, pitch: 0, att: true };
  const labels = document.createElement('div');
  const fleet = new Fleet(view, roster, { sample: () => pose }, labels);
  await fleet.load();
  fleet.update(0, 0.02, { twd: 90, mps: 4 }, 0);
  // A changed model and a changed name are part of the measure: what they leave behind would show
  // after dispose.
  await fleet.retype('boat-0');
  fleet.rename('boat-5', 'LTU 99');
  const during = count(view);
  fleet.dispose();
  return during;
}

/** Draws one race after another, each in turn with another one that is no longer wanted when its boats are there. */
async function countRaces() {
  const canvas = document.createElement('canvas');
  const labels = document.createElement('div');
  document.body.append(canvas, labels);
  const world = new World(canvas, labels);
  const rows = [];
  // Each class comes three times, three places apart, so that the last round can be compared with
  // the one before it.
  for (const cls of ['platu', 'optimist', 'ilca', 'platu', 'optimist', 'ilca', 'platu', 'optimist', 'ilca']) {
    const options = { venue: 'trakai', map: openWater(), seed: 7, nAI: 3 };
    const race = new Race({ ...options, cls });
    // Both calls start without waiting for each other, and the wanted race comes last. It must win
    // even when the boats of the first arrive later.
    await Promise.all([world.setRace(new Race({ ...options, cls: 'ilca' })), world.setRace(race)]);
    // Both modes are drawn, so that what either needs is counted. The calls read below are those
    // after the 'helm' frame.
    for (const mode of ['chase', 'helm'] as const) {
      world.cam.mode = mode;
      world.frame(0.02);
    }
    const { calls } = world.view.renderer.info.render;
    // Compared as objects, since the unwanted race may be of the same class.
    const isShown = world.race === race;
    rows.push({ cls, isShown, calls, labels: labels.children.length, ...count(world.view) });
  }
  return rows;
}

function rosterEntry(i: number): RosterEntry {
  const name = `LTU ${i}`;
  const crew = { display_name: null, boat_name: null, sail_number: null, source: null };
  const model = CLASSES[i % CLASSES.length];
  return { id: `boat-${i}`, name, sail: name, model, color: '#ff0000', crew } as RosterEntry;
}

function openView(): View {
  const canvas = document.createElement('canvas');
  document.body.append(canvas);
  const view = createScene(canvas);
  view.resize();
  view.camera.position.set(0, 300, 0);
  view.camera.lookAt(0, 0, 0);
  return view;
}

function count({ renderer, render }: View) {
  render(0);
  // A copy, because the renderer goes on changing its own counters.
  return { ...renderer.info.memory, programs: renderer.info.programs!.length };
}

declare global {
  interface Window {
    countVenues: typeof countVenues;
    countFleets: typeof countFleets;
    countRaces: typeof countRaces;
  }
}

// On window, page.evaluate can call them by name.
Object.assign(window, { countVenues, countFleets, countRaces });
