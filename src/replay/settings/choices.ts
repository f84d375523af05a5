/*
 * Lists the values that the settings offer, in the order in which their buttons appear. The words
 * are functions rather than finished strings, so the lists can be built once at load and still
 * follow a change of language at the next render.
 */
import { t } from '#texts/lang';
import { LAYER_IDS, LAYER_LABELS } from '#views/layers/choice';
import type { Prefs } from '../opening/prefs';

/** One of the values that a setting can take; its label is in the page's language as of each reading. */
export interface Choice<Value extends string = string> {
  value: Value;
  label(): string;
}

export interface TrackChoice extends Choice<Prefs['track']> {
  /** What it means. */
  line(): string;
}

/**
 * The legend over the picture looks the current preference up in this list and relies on finding
 * it, so a value added to `track` needs an entry here as well.
 */
export const TRACKS: readonly TrackChoice[] = [
  {
    value: 'boat',
    label: () => t('Boat colour'),
    line: () => t('Each boat in its own colour, fading with age.'),
  },
  {
    value: 'speed',
    label: () => t('Speed'),
    line: () => t('One scale for every boat: slow red → fast teal.'),
  },
  {
    value: 'tack',
    label: () => t('Tack'),
    line: () =>
      t(
        'Starboard or port tack, from the heading and the station wind. Your boat’s tacks and gybes are flagged with the metres each cost.',
      ),
  },
  {
    value: 'man',
    label: () => t('Manoeuvres'),
    line: () =>
      t('Each boat in its own colour; your boat’s tacks and gybes flagged with the metres each cost.'),
  },
  {
    value: 'acc',
    label: () => t('Accuracy'),
    line: () => t('How far the position can be trusted (the coach page’s 🎯), per slice of the session.'),
  },
  {
    value: 'off',
    label: () => t('Off'),
    line: () => t('No tracks on the water or on the map.'),
  },
];

/**
 * The values are strings, as the preferences hold them. The number in a label is written
 * separately and has to be kept equal to its value by hand.
 */
export const TAILS: readonly Choice<Prefs['tail']>[] = [
  { value: '0', label: () => t('Off') },
  { value: '2', label: () => t('{n} min', { n: 2 }) },
  { value: '10', label: () => t('{n} min', { n: 10 }) },
  { value: 'all', label: () => t('All') },
];

/**
 * Both values are non-empty strings and so both are truthy: compare with '1', as `applyPref` does
 * for the labels, instead of testing the value itself.
 */
export const ON_OFF: readonly Choice<'1' | '0'>[] = [
  { value: '1', label: () => t('On') },
  { value: '0', label: () => t('Off') },
];

export const NAMES: readonly Choice<Prefs['names']>[] = [
  { value: 'real', label: () => t('Show') },
  { value: 'fun', label: () => t('Hide') },
];

export const LAYERS = LAYER_IDS.map((value) => ({ value, label: () => LAYER_LABELS[value] }));

export const UNITS: readonly Choice<Prefs['units']>[] = [
  { value: 'kn', label: () => 'kn' },
  { value: 'ms', label: () => 'm/s' },
  { value: 'kmh', label: () => 'km/h' },
];

export const ZONES: readonly Choice[] = [
  { value: '', label: () => t('This device') },
  { value: 'Europe/Vilnius', label: () => t('Lithuania') },
  { value: 'UTC', label: () => 'UTC' },
];

/**
 * The automatic choice also names the clock it comes to: its label ends in "(12 h)" if `autoIs12`
 * is set, and in "(24 h)" if it is not or if there is no `TF`.
 */
export const CLOCKS: readonly Choice<'' | '24' | '12'>[] = [
  { value: '', label: () => `${t('Auto')} (${hours(globalThis.TF?.autoIs12 ? 12 : 24)})` },
  { value: '24', label: () => hours(24) },
  { value: '12', label: () => hours(12) },
];

function hours(n: number): string {
  return t('{n} h', { n });
}
