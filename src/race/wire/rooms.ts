/** Letters and digits that nobody mixes up when a code is read out. */
export const CODE_ALPHABET = 'ACDEFHJKMNPRTWXY34679';
export const CODE_LENGTH = 5;
const CODE = new RegExp(`^[${CODE_ALPHABET}]{${CODE_LENGTH}}$`);

/** A room's wind, as the race reads it, and its time of day. */
export const ENV_RE = /^(u|\d{1,3}),\d{1,2},[cng],[snx];(dawn|morning|noon|afternoon|sunset|dusk)$/;

export function codeOk(code: unknown): code is string {
  return typeof code === 'string' && CODE.test(code);
}
