import { Group, Mesh, type Object3D } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { readWhole } from '#base/readwhole';
import { tryAgain, within } from '#base/tryagain';
import { MODELS } from '#session/roster/boattypes';
import type { ModelKey } from '#session/types';
import { makeHullLid } from '../scene/hulllid';
import { makeStandIn } from './standin';

/** One loaded model per class, shared by its boats. */
export type Templates = Map<string, Object3D>;

/** So long the boats wait for their models; then they take another class's. */
const PATIENCE_MS = 10_000;

/** Models on their way or there, for the page's life: the next race needs no network for them. */
const models = new Map<ModelKey, Promise<Object3D>>();
let standIn: Object3D | null = null;

/** Waits for the models that are still missing, though not for ever. One that has not come is left out. */
export async function loadTemplates(keys: Iterable<ModelKey>, templates: Templates): Promise<void> {
  const missing = [...new Set(keys)].filter((key) => !templates.has(key));
  await Promise.all(
    missing.map(async (key) => {
      const model = await within(PATIENCE_MS, loadModel(key)).catch(() => null);
      if (model && !templates.has(key)) templates.set(key, model);
    }),
  );
}

/** A class's model, else the nearest there is; a mark's is empty and no help to a boat. */
export function templateFor(key: ModelKey, templates: Templates): Object3D {
  const own = templates.get(key) ?? templates.get('optimist');
  if (own) return own;
  for (const [other, template] of templates) if (other !== 'buoy') return template;
  standIn ??= makeStandIn();
  return standIn;
}

/** Tries until the model is there, for as long as the page lives. */
export function loadModel(key: ModelKey): Promise<Object3D> {
  let model = models.get(key);
  if (!model) {
    const onFail = (error: unknown) => console.warn('model', key, error);
    // Marks are built, not loaded.
    model = key === 'buoy' ? Promise.resolve(new Group()) : tryAgain(() => readModel(key), { onFail });
    models.set(key, model);
    model.catch((error) => {
      models.delete(key);
      onFail(error);
    });
  }
  return model;
}

async function readModel(key: ModelKey): Promise<Object3D> {
  const file = await readWhole(MODELS[key]);
  const { scene } = await new GLTFLoader().parseAsync(await file.arrayBuffer(), '');
  const hull = scene.getObjectByName('hull');
  if (hull instanceof Mesh) hull.parent!.add(makeHullLid(hull.geometry));
  return scene;
}
