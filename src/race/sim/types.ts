/**
 * The records that the modules of the simulation share.
 *
 * Scene metres: x east, z south. Directions are compass degrees, a wind's says where it comes from.
 * Times are race seconds with the gun at 0, speeds m/s. Wind angles are signed, positive with the wind
 * from starboard.
 */
export type * from './records/air';
export type * from './records/automark';
export type * from './records/classes';
export type * from './records/course';
export type * from './records/elsewhere';
export type * from './records/ghosts';
export type * from './records/point';
export type * from './records/race';
export type * from './records/rules';
export type * from './records/sailing';
export type * from './records/sailors';
