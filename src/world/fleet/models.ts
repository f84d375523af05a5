import { Group, Mesh, type Object3D } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { MODELS } from '#session/roster/boattypes';
import type { ModelKey } from '#session/types';
import { makeHullLid } from '../scene/hulllid';

/** One loaded model per class, shared by its boats. */
export type Templates = Map<string, Object3D>;

/** Loads the models that are still missing. One that cannot be loaded is told in the console and left out. */
export async function loadTemplates(keys: Iterable<ModelKey>, templates: Templates): Promise<void> {
  const missing = [...new Set(keys)].filter((key) => !templates.has(key));
  const loaded = await Promise.all(missing.map(loadModel));
  missing.forEach((key, i) => {
    const model = loaded[i];
    if (model && !templates.has(key)) templates.set(key, model);
  });
}

/** A class's model, else the nearest there is; a mark's is empty and no help to a boat. */
export function templateFor(key: ModelKey, templates: Templates): Object3D | undefined {
  const own = templates.get(key) ?? templates.get('optimist');
  if (own) return own;
  for (const [other, template] of templates) if (other !== 'buoy') return template;
  return undefined;
}

async function loadModel(key: ModelKey): Promise<Object3D | null> {
  // Marks are built, not loaded.
  if (key === 'buoy') return new Group();
  if (!Object.hasOwn(MODELS, key)) return null;
  try {
    const { scene } = await new GLTFLoader().loadAsync(MODELS[key]);
    const hull = scene.getObjectByName('hull');
    if (hull instanceof Mesh) hull.parent!.add(makeHullLid(hull.geometry));
    return scene;
  } catch (error) {
    console.warn('model', key, error);
    return null;
  }
}
