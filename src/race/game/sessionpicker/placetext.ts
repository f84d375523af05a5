import type { Place } from '#race/recorded/places';
import type { LangId } from '#texts/languages';
import { t } from '#texts/strings';
import { countryName, venueName } from '../venues';

type Venue = NonNullable<Place['venue']>;

export function venueText(venue: Venue, lang: LangId): string {
  return [venueName(venue, lang), countryName(venue.country, lang)].filter(Boolean).join(' · ');
}

/** Where a session was sailed; with a word of warning when the game cannot go there. */
export function placeText({ venue, near, km }: Place, lang: LangId): string {
  if (venue) return venueText(venue, lang);
  const where = near ? t('sessNearPlace', { place: venueName(near, lang) }) : t('sessUnknownWater');
  const away = near && km !== null ? ` · ${km} km` : '';
  return `${where}${away} — ${t('sessCantSail')}`;
}
