/** The procedural Optimist: what the rest of the world builds and poses. */
export { makeOptimist } from './boat';
export { makeOptimistMid } from './middle';
export { poseOptimist, poseOptimistMid } from './pose';
export { makeSailMaterial, SAIL_UNIFORMS } from './sailmaterial';
