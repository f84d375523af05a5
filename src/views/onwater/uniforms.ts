import { type IUniform, Vector2 } from 'three';
import type { View } from '#world/scene/scene';

/** What strokes and streaks need to lie on the water. */
export type WaterUniforms = Pick<View['uniforms'], 'uTime' | 'uDown' | 'uSwell'> & {
  /** CSS px. */
  uPicture: IUniform<Vector2>;
};

export function waterUniforms({ uniforms: { uTime, uDown, uSwell } }: View): WaterUniforms {
  return { uTime, uDown, uSwell, uPicture: { value: new Vector2(1, 1) } };
}
