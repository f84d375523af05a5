/** What is printed on the keys, and the text that says what they do. */
export const KEYS: readonly (readonly [keys: string, text: string])[] = [
  ['← → / A D', 'k_steer'],
  ['↑ ↓ / W S', 'k_sheet'],
  ['E / Q', 'k_hike'],
  ['F', 'k_pump'],
  ['V', 'k_board'],
  ['R', 'k_reef'],
  ['Z / X', 'k_depower'],
  ['B', 'k_bail'],
  ['T', 'k_right'],
  ['Space', 'k_spin'],
  ['1 2 3', 'k_hails'],
  ['C', 'k_cam'],
  ['Shift + {drag}', 'k_look'],
  ['L', 'k_lookLock'],
  ['N', 'k_guide'],
  ['Y', 'k_assist'],
  ['G', 'k_phone'],
  ['M', 'k_sound'],
  ['P', 'k_push'],
  ['Esc', 'k_menu'],
  ['Enter', 'k_enter'],
];

/** Each is explained by the text `gl_…`, and stands in every language as it is but for the `WORDS`. */
export const TERMS = [
  'SOG',
  'COG',
  'HDG',
  'TWS',
  'TWD',
  'TWA',
  'AWS',
  'AWA',
  'VMG',
  'Heel',
  'DTM',
  'BRG',
  'DTL',
  'Burn',
] as const;

/** Texts for the terms that are no abbreviations. */
export const WORDS: Readonly<Partial<Record<(typeof TERMS)[number], string>>> = {
  Heel: 'ph_k_heel',
  Burn: 'glossBurn',
};
