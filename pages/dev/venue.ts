import { makeProjector } from '#base/geo';
import { Api } from '#session/api';
import { readIndex } from '#world/venue/files';
import { buildVenue } from '#world/venue/venue';
import type { Bench } from './subjects';

/** Puts a venue around its focus, or around `at=lat,lon`; `lite=1` as on a phone, and `outline=` names a
 *  session whose water outline is drawn too. `venue=none` shows what stands there without any files. */
export async function showVenue(id: string, { view, keys }: Bench): Promise<undefined> {
  const entry = (await readIndex('./venues/')).find((row) => row.id === id);
  const [lat, lon] = keys.get('at')?.split(',').map(Number) ?? entry?.focus ?? entry?.center ?? [];
  if (lat === undefined || lon === undefined || (!entry && id !== 'none')) throw new Error('no such venue');
  const session = keys.get('outline');
  const api = session ? new Api('', session) : { json: () => Promise.resolve(null as never) };
  const lite = keys.get('lite') === '1';
  const proj = makeProjector(lat, lon);
  const started = performance.now();
  const venue = await buildVenue(api, proj, view.scene, null, { entry, lite });
  console.info(`${id} in ${Math.round(performance.now() - started)} ms`, venue);
  window.venue = venue;
}

declare global {
  interface Window {
    venue?: Awaited<ReturnType<typeof buildVenue>>;
  }
}
