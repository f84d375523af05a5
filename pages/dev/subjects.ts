import { type Camera, Object3D } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { Splash } from '#world/fleet/splash';
import type { View } from '#world/scene/scene';
import { fleet } from './fleet';
import { layers } from './layers';
import { map } from './map';
import { race } from './race';
import { seat } from './seat';
import { tails } from './tails';
import { showVenue } from './venue';

export interface Bench {
  view: View;
  /** The address keys, for what a subject wants to know besides its own value. */
  keys: URLSearchParams;
  /** Degrees it blows from, and m/s. */
  wind: { twd: number; mps: number };
  /** Draws the picture instead of the view's own. */
  camera?: Camera;
}

/** Runs before each frame, with the animation time and the time since the last frame in seconds. */
export type Update = (timeS: number, dt: number) => void;

/** Puts one thing into the view, for its address key's value; a failure is shown on the page. */
export type Subject = (value: string, bench: Bench) => Promise<Update | undefined> | Update | undefined;

/** What can be shown, by address key. */
export const SUBJECTS: Record<string, Subject> = {
  /** venue=trakai: a place by its id; see venue.ts for more keys. */
  venue: showVenue,

  fleet,

  seat,

  map,

  tails,

  layers,

  race,

  /** model=optimist: a boat model's file by name, afloat at the origin; heading=0 turns it. */
  async model(name, { view, keys }) {
    const { scene } = await new GLTFLoader().loadAsync(`../models/${name}.glb`);
    view.scene.add(scene);
    scene.rotation.y = Math.PI - (Number(keys.get('heading')) * Math.PI) / 180;
    return () => float(scene, view);
  },

  /** splash=2: spray of that strength off a boat's starboard side at the origin, over and over. */
  splash(strength, { view }) {
    const splash = new Splash(view.scene);
    const boat = { root: new Object3D(), length: 2.3, beam: 1.1, hdg: 0, s: null };
    boat.root.rotation.y = Math.PI;
    return (_timeS, dt) => {
      if (!splash.dirty) splash.burst(boat, { i: strength === '1' ? 1 : 2, side: 1 });
      splash.update(Math.min(dt, 0.05));
    };
  },
};

function float(thing: Object3D, view: View): void {
  thing.position.y = view.swellAt(thing.position.x, thing.position.z);
}
