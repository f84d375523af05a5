/** The fixed step, s. */
export const DT = 1 / 60;
/** The usual start sequence, s. */
export const PRESTART = 30;
/** Time added at the finish for each penalty turn not done, s. */
export const PENALTY_S = 30;
