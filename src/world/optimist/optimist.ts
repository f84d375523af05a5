/** The procedural Optimist: what the rest of the world builds and poses. */
export { makeOptimist } from './boat';
export { vestMat } from './cache';
export { vertexColours } from './materials';
export { makeOptimistMid } from './middle';
export { makePerson, type Person, posePerson, raisePerson, statue } from './person';
export { poseOptimist, poseOptimistMid } from './pose';
export { makeSailMaterial, SAIL_UNIFORMS } from './sailmaterial';
