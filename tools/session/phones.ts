import type { RecordedBoat } from '../../service/recording';

/** What each boat carries, and what the club has written down about it. */
export interface Phone {
  /** The roster's fields, as the service keeps them. */
  row: Record<string, unknown>;
  role: 'sailor' | 'coach' | 'committee' | 'buoy';
  algo: 'ppk-upload-v1' | 'litpos-diff-v1' | 'phone-gps-v2' | 'phone-raw';
  /** Usual position error, metres. */
  error: number;
  /** What is known of heel and pitch: both; the heel alone; or nothing, from a phone loose in a pocket. */
  attitude: 'full' | 'heel' | 'none';
  /** Seconds without data, [from, to). */
  gaps: [number, number][];
  /** Sailing was found to end here. */
  trimmed?: { at: number; why: string };
}

const positioning = {
  precise: { algo: 'ppk-upload-v1', error: 0.35 },
  corrected: { algo: 'litpos-diff-v1', error: 0.8 },
  live: { algo: 'phone-gps-v2', error: 1.7 },
  raw: { algo: 'phone-raw', error: 3 },
} as const;

const report = (model: string, codename: string, battery: number) => ({
  model,
  phone_identity: { model, codename },
  battery_pct: battery,
  batt_temp_c: 24 + (battery % 7),
  clk_ms: (battery % 9) * 30 - 110,
  scr: battery % 2 === 0,
});

function optimist(names: object, kind: keyof typeof positioning, battery: number): Phone {
  return {
    row: { boat_type: 'optimist', ...names, ...report('Nokia X20', 'quicksilver', battery) },
    role: 'sailor',
    ...positioning[kind],
    attitude: 'full',
    gaps: [],
  };
}

const mark = (name: string): Phone => ({
  row: { boat_type: 'buoy', display_name: name, display_name_lt: name },
  role: 'buoy',
  algo: 'ppk-upload-v1',
  error: 0.1,
  attitude: 'none',
  gaps: [],
});

/** By boat id. Names and gaps differ on purpose: every way of naming a boat and losing data is in here once. */
export const phones: Record<string, Phone> = {
  'ltu-755': optimist(
    { display_name: 'Seagull', display_name_lt: 'Žuvėdra', sail_number: 'LTU 755' },
    'precise',
    81,
  ),
  'ltu-812': optimist(
    { display_name: 'Amber', display_name_lt: 'Gintaras', sail_number: 'LTU 812' },
    'precise',
    64,
  ),
  'ltu-640': optimist(
    { display_name: 'Heron', display_name_lt: 'Garnys', sail_number: 'LTU 640' },
    'corrected',
    72,
  ),
  'ltu-903': {
    ...optimist({ display_name: 'Otter', display_name_lt: 'Ūdra', sail_number: 'LTU 903' }, 'live', 18),
    gaps: [[1180, 1252]],
  },
  'ltu-771': optimist(
    { display_name: 'Dragonfly', display_name_lt: 'Laumžirgis', sail_number: 'LTU 771' },
    'corrected',
    90,
  ),
  'ltu-588': {
    ...optimist(
      { boat_name: 'Kingfisher', crew_source: 'standing_boat', sail_number: 'LTU 588' },
      'live',
      55,
    ),
    attitude: 'heel',
  },
  'lat-214': optimist(
    { display_name: 'Plover', display_name_lt: 'Sėjikas', sail_number: 'LAT 214' },
    'precise',
    47,
  ),
  'ltu-866': optimist({ display_name: 'brisk-lantern-8', sail_number: '866' }, 'corrected', 39),
  'pol-2041': {
    ...optimist({}, 'raw', 61),
    attitude: 'none',
    gaps: [
      [300, 303],
      [1510, 1900],
    ],
  },
  'ltu-702': optimist(
    { display_name: 'Pike', display_name_lt: 'Lydeka', sail_number: 'LTU 702' },
    'corrected',
    76,
  ),
  'quiet-harbour-17': {
    ...optimist({ display_name: 'Grebe', display_name_lt: 'Kragas', sail_number: 'LTU 731' }, 'live', 33),
    gaps: [[0, 700]],
  },
  'ltu-919': {
    ...optimist(
      { display_name: 'Breeze', display_name_lt: 'Vėjelis', sail_number: 'LTU 919' },
      'precise',
      84,
    ),
    trimmed: { at: 2640, why: 'the boat was in tow' },
  },
  'ltu-218044': {
    row: {
      boat_type: 'ilca',
      display_name: 'Comet',
      sail_number: '218044',
      ...report('Pixel 8', 'shiba', 70),
    },
    role: 'sailor',
    ...positioning.precise,
    attitude: 'full',
    gaps: [],
  },
  'galve-25': {
    row: { boat_type: 'keelboat', display_name: 'Galvė', ...report('Pixel 8', 'shiba', 95) },
    role: 'sailor',
    ...positioning.corrected,
    attitude: 'full',
    gaps: [],
  },
  'coach-1': {
    row: { boat_type: 'motorboat', display_name: 'Coach', display_name_lt: 'Treneris' },
    role: 'coach',
    ...positioning.live,
    attitude: 'none',
    gaps: [[820, 835]],
  },
  'committee-1': {
    row: { boat_type: 'motorboat', display_name: 'Committee', display_name_lt: 'Komitetas' },
    role: 'committee',
    ...positioning.corrected,
    attitude: 'none',
    gaps: [],
  },
  'robot-1': mark('Windward 1'),
  'robot-2': mark('Leeward 2'),
  'robot-3': mark('Pin 3'),
};

/** For boats that nobody has written anything down about. */
export const plainPhone: Phone = optimist({}, 'live', 50);

/** Phones that joined the session and never went afloat. */
export const leftAshore: RecordedBoat[] = [
  {
    boat_id: 'calm-anchor-3',
    role: 'sailor',
    row: { display_name: 'calm-anchor-3', hidden: true, hidden_auto: true, hidden_why: 'idle' },
    mounted: false,
    algo: 'phone-raw',
    trimmed: null,
  },
  {
    boat_id: 'old-rope-12',
    role: 'sailor',
    row: { display_name: 'old-rope-12', state: 'removed' },
    mounted: false,
    algo: 'phone-raw',
    trimmed: null,
  },
];
