/** The boat's geometry without any drawing: sail, boom, the sailor's room and way under it. */
export * from './clearance';
export * from './crossing';
export * from './sailplan';
