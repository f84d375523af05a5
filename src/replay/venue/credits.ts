import { byId } from '#base/elements';
import { t } from '#texts/lang';
import type { VenueSummary } from '#world/venue/venue';

/** Who made what stands ashore, or why nothing does. */
export function writeCredits(venue: VenueSummary | null, packsAllowed: boolean): void {
  const isBuilt = !!venue?.attribution && !!venue.buildings?.buildings;
  const credits: string[] = [];
  if (venue?.attribution && (isBuilt || venue.exactShore)) {
    const credit = wordsOf(venue.attribution);
    credits.push(isBuilt ? t('Buildings {credit}', { credit }) : t('Shore {credit}', { credit }));
  }
  if (venue?.surveyed) credits.push(t('Heights © Copernicus DEM (DLR, Airbus)'));
  const credit = byId('credit');
  credit.hidden = !credits.length;
  credit.textContent = credits.join(' · ');

  const isBare = !isBuilt && packsAllowed;
  byId('nopack').hidden = !isBare;
  if (!isBare) return;
  byId('nopack-text').textContent = venue?.venue
    ? t('Open water or countryside, no buildings')
    : t('No buildings for this place yet');
  const coach = document.getElementById('coach');
  if (coach) coach.hidden = true;
}

/** A credit is a name and stays as it is, except for the words that our own venues carry. */
function wordsOf(attribution: string): string {
  return attribution === 'drawn by hand, not a map' ? t('drawn by hand, not a map') : attribution;
}
