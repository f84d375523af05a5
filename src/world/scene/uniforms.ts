import { Color, type IUniform, Vector2, Vector3 } from 'three';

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
  } satisfies Record<string, IUniform>;
}

export type SceneUniforms = ReturnType<typeof makeUniforms>;
