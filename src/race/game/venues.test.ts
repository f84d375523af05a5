/*
 * Checks which venues `VenueList` offers, in what order and for which classes, and how a venue's
 * name splits into two lines. Both lists come from a faked `fetch`, so each case differs only in
 * what the playable list says.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { VenueEntry } from '#world/venue/files';
import { VenueList, venueLines } from './venues';

afterEach(() => vi.unstubAllGlobals());

/**
 * Without `v` the field drops out of the JSON, and the list takes the format as 1, which is below
 * the least one offered.
 */
const row = (id: string, v?: number) => ({ id, v, file: `${id}.json`, center: [55, 24], name: id });
const index = { venues: [row('riga', 4), row('trakai', 4), row('garda', 2), row('pond', 4), row('old')] };

async function listFrom(playable: unknown): Promise<VenueList> {
  // An undefined list stands for a missing file and gets a 404; the index is answered in every
  // case.
  vi.stubGlobal('fetch', async (address: string) => {
    const file = address.endsWith('venues-playable.json') ? playable : index;
    return file === undefined ? new Response('', { status: 404 }) : Response.json(file);
  });
  const list = new VenueList();
  await list.read();
  return list;
}

test('offers the places that have room for a race, the home lake first', async () => {
  const list = await listFrom({
    venues: {
      trakai: { classes: ['optimist', 'ilca'] },
      riga: { classes: ['platu'] },
      garda: { classes: ['optimist'] },
      pond: { classes: [] },
      old: { classes: ['optimist'] },
    },
    hidden: { garda: 'a note' },
  });
  // Garda is hidden although a class fits there, the pond has no class, and the old pack's format
  // is too low.
  expect(list.rows.map(({ id }) => id)).toEqual(['trakai', 'riga']);
  expect([list.fitsAt('riga', 'platu'), list.fitsAt('riga', 'ilca')]).toEqual([true, false]);
});

test.each([undefined, null, {}, { venues: null }])(
  'offers every place without a list: %j',
  async (playable) => {
    const list = await listFrom(playable);
    // The home lake leads and the others follow by id; the old pack stays out even when nothing is
    // known about classes.
    expect(list.rows.map(({ id }) => id)).toEqual(['trakai', 'garda', 'pond', 'riga']);
    expect(list.fitsAt('pond', 'platu')).toBe(true);
  },
);

// In the last row the dash stands at index 0, so there is no water before it and the entry's own
// `water` and `place` are used.
test.each([
  [{ names: { lt: 'Galvė — Trakai', en: 'x' } }, ['Galvė', 'Trakai']],
  [{ names: { en: 'Lake Garda' }, place: 'Torbole' }, ['Lake Garda', 'Torbole']],
  [{ name: ' — nowhere', water: 'Sea', place: 'Coast' }, ['Sea', 'Coast']],
])('a name is a water and a place: %j', (entry, lines) => {
  expect(venueLines(entry as VenueEntry, 'lt')).toEqual(lines);
});
