import { makeUnits } from '#base/units';
import { writeAddress } from '../address';
import { setTail } from '../boats/tails';
import { showOnWater } from '../course/component';
import { type Prefs, savePrefs } from '../opening/prefs';
import type { ReplayPage } from '../page';

/** What a new value changes besides what is drawn on the water. The timeline's bars follow the tracks by themselves. */
const EFFECTS: { [Key in keyof Prefs]?: (page: ReplayPage, value: Prefs[Key]) => void } = {
  track: ({ tails }, meaning) => tails.setMeaning(meaning),
  tail: setTail,
  labels({ fleet, map2d }, on) {
    fleet.setLabels(on === '1');
    map2d.showLabels = on === '1';
  },
  layers: ({ layers }, stored) => layers.setStored(stored),
  units(page, unit) {
    page.units = makeUnits(unit);
    page.components.tell('unitsChanged');
  },
};

/** Takes a preference up all over the page, and keeps it for the next time. */
export function applyPref<Key extends keyof Prefs>(page: ReplayPage, key: Key, value: Prefs[Key]): void {
  const { prefs } = page.url;
  prefs[key] = value;
  if (key === 'names') {
    renameAll(page);
    return;
  }
  EFFECTS[key]?.(page, value);
  showOnWater(page);
  savePrefs(prefs);
  page.addressAt = 0;
  page.wake();
}

/** Boats get their names when the roster is read, so the page is loaded again. */
function renameAll(page: ReplayPage): void {
  const { prefs } = page.url;
  const address = new URL(location.href);
  // An old choice in the address would win over the stored one. Without a storage the address has to keep the new one.
  if (savePrefs(prefs)) address.searchParams.delete('names');
  else address.searchParams.set('names', prefs.names);
  history.replaceState(history.state, '', address);
  writeAddress(page);
  location.reload();
}
