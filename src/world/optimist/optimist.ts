/** The procedural Optimist: what the rest of the world builds and poses. */
export { makeOptimist } from './boat';
export { makeOptimistMid } from './middle';
export { vestMat } from './parts/cache';
export { vertexColours } from './parts/materials';
export { fitRod, rodGeometry } from './parts/rod';
export { makePerson, type Person, posePerson, raisePerson, statue } from './person';
export { poseOptimist, poseOptimistMid } from './pose';
export { makeSailMaterial, SAIL_UNIFORMS } from './sail/material';
