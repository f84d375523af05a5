import { Color, type IUniform, Vector2, Vector3, Vector4 } from 'three';
import { makeNoise } from './noise';

/** Gusts and lulls that the water can show at a time. */
export const MOST_PATCHES = 30;

/** Values that the scene's shaders share. Holders are written in place and never replaced, so any material
 *  that lists one among its own uniforms follows every change. */
export function makeUniforms() {
  return {
    /** Animation time, seconds. */
    uTime: { value: 0 },
    /** Unit vector toward which the wind blows: x east, y south. */
    uDown: { value: new Vector2() },
    /** Swell amplitude, metres. */
    uSwell: { value: 0 },
    /** Multiplier of the ripples' slopes. */
    uChop: { value: 0 },
    /** Unit vector toward the sun. */
    uSunDir: { value: new Vector3() },
    uSunColor: { value: new Color() },
    uZenith: { value: new Color() },
    uHorizon: { value: new Color() },
    /** The water's body. */
    uWater: { value: new Color() },
    /** The dome below the horizon. */
    uGround: { value: new Color() },
    /** The horizon toward the sun. */
    uGlow: { value: new Color() },
    /** Always the horizon's colour. */
    uFogColor: { value: new Color() },
    /** Metres. */
    uFogNear: { value: 0 },
    uFogFar: { value: 0 },
    /** Gusts and lulls on the water: x, z, radius (m) and strength, as a share of the wind; none by default. */
    uPatches: { value: Array.from({ length: MOST_PATCHES }, () => new Vector4()) },
    uPatchCount: { value: 0 },
    /** How far the air has carried them by now, m. */
    uPatchDrift: { value: 0 },
    uNoise: { value: makeNoise() },
  } satisfies Record<string, IUniform>;
}

export type SceneUniforms = ReturnType<typeof makeUniforms>;
