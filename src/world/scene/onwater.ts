import { EqualStencilFunc, type MaterialParameters, ReplaceStencilOp } from 'three';

const WATER = 1;

/** For the water: marks the pixels in which it is seen. */
export const marksWater = {
  stencilWrite: true,
  stencilRef: WATER,
  stencilZPass: ReplaceStencilOp,
} satisfies MaterialParameters;

/** For see-through things painted on the water: they show only where the water does. So they need neither float above
 *  it nor be pulled toward the eye, which would let them show through hulls and shores. */
export const onlyOnWater = {
  transparent: true,
  depthWrite: false,
  // Flat things need no pass for each side, for which the renderer would look up their program anew in every frame.
  forceSinglePass: true,
  stencilWrite: true,
  stencilRef: WATER,
  stencilFunc: EqualStencilFunc,
} satisfies MaterialParameters;
