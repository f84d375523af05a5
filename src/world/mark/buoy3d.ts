import { Group, Mesh, type Object3D, Texture } from 'three';
import { markMaterials } from './materials';
import { addBody, MAST_Z, makeFlag, makeMarker, makePhone, makePropeller, THRUSTERS } from './parts';
import { makeSensor } from './sensor';
import type { MarkData, MarkModel } from './types';

/** The wind sensor's height above the waterline, metres. */
export const SENSOR_Y = 2.3;

interface MarkOptions {
  /** The caption on the phone's screen. */
  holdText?: string | null;
  /** For phones and far views: coarser, with cheaper materials. */
  lite?: boolean;
  /** Its cloth; orange if not given. */
  color?: string;
}

/** The robotic racing mark: +z bow, +y up, the origin at the waterline's centre. Whoever drops one calls
 *  `releaseMark`. */
export function makeMark(
  number: number | string = 1,
  { holdText, lite = false, color }: MarkOptions = {},
): MarkModel {
  const materials = markMaterials(String(number), holdText ?? 'HOLD ±0.3 m', lite, color);
  const body = new Group();
  addBody(body, materials, lite);

  const marker = makeMarker(materials, lite);
  const phone = makePhone(materials);
  const flag = makeFlag(materials);
  const sensor = makeSensor(lite);
  marker.position.z = MAST_Z;
  phone.position.set(0, 1.9, 0.165);
  flag.position.set(0, 2.08, MAST_Z);
  sensor.position.set(0, SENSOR_Y, MAST_Z);

  const props = THRUSTERS.map(({ x, y, z }) => {
    const propeller = makePropeller(materials, lite);
    propeller.position.set(x, y, z);
    return propeller;
  });
  body.add(marker, phone, flag, sensor, ...props);

  const data: MarkData = {
    body,
    flag,
    flagBase: Float32Array.from(flag.geometry.getAttribute('position').array),
    sensor,
    props,
  };
  return Object.assign(new Group().add(body), { userData: data });
}

/** Marks share nothing: frees all that one was made of. */
export function releaseMark(mark: Object3D): void {
  mark.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    part.geometry.dispose();
    for (const value of Object.values(part.material)) if (value instanceof Texture) value.dispose();
    part.material.dispose();
  });
}
