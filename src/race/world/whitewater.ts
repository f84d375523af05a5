import type { Color } from 'three';
import type { View } from '#world/scene/scene';

/** The green part of the horizon's colour, times this, makes white foam in full daylight. */
const GAIN = 1.7;

/** Foam and spray are lit by the sky and glow in no night. */
export function lightFoam(color: Color, { uniforms }: View): void {
  color.setScalar(Math.min(1, GAIN * uniforms.uHorizon.value.g));
}
