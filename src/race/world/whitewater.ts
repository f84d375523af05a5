import type { Color } from 'three';
import type { View } from '#world/scene/scene';

/** Full daylight's white against the horizon's green. */
const GAIN = 1.7;

/** Foam and spray are lit by the sky and glow in no night. */
export function lightFoam(color: Color, { uniforms }: View): void {
  color.setScalar(Math.min(1, GAIN * uniforms.uHorizon.value.g));
}
