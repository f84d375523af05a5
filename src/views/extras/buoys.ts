import { type BufferGeometry, LatheGeometry, Matrix4, MeshLambertMaterial, Vector2 } from 'three';
import { withSkyFill } from '#world/materials/skyfill';
import { Placed } from './placed';

export const BUOY_COLOUR = '#ff7a1a';
/** Lets the buoy be found in the dusk. */
const GLOW = 0.3;

/** Radius and height, metres, from the foot up. What is under water hides the gap that a wave would open. */
const OUTLINE = [
  [0.6, -0.6],
  [0.59, 0],
  [0.46, 1.1],
  [0.43, 1.2],
  [0.36, 1.3],
  [0.06, 1.77],
  [0, 1.8],
] as const;
const SIDES = 20;

const scratchMatrix = new Matrix4();

/** The course's marks, where no boat's model stands for one. */
export class Buoys extends Placed<MeshLambertMaterial> {
  constructor(most: number) {
    const material = new MeshLambertMaterial({
      color: BUOY_COLOUR,
      emissive: BUOY_COLOUR,
      emissiveIntensity: GLOW,
    });
    super('course-marks', shape(), withSkyFill(material), most);
  }

  place(x: number, y: number, z: number, size: number): void {
    this.put(scratchMatrix.makeScale(size, size, size).setPosition(x, y, z));
  }
}

function shape(): BufferGeometry {
  return new LatheGeometry(
    OUTLINE.map(([radius, height]) => new Vector2(radius, height)),
    SIDES,
  );
}
