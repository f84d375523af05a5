/*
 * Offers the sailing places as options grouped by country, each with its water and place in the
 * player's language. The rows are grouped first, since the headings depend on how many countries
 * there are.
 */
import { t } from '#texts/strings';
import { choose, gridEl, hintLine, opt, section } from '../chrome/choices';
import type { Game } from '../game';
import { countryName, venueLines } from '../venues';

/** The places, by country once there are several. */
export function venueSection(card: HTMLElement, game: Game): void {
  const { venues, prefs, lang } = game;
  section(card, t('venue'));
  // A Map keeps the order of insertion, so countries appear in the order of their first place in
  // the rows.
  const countries = new Map<string, (typeof venues.rows)[number][]>();
  for (const row of venues.rows) {
    const country = countryName(row.country, lang);
    countries.set(country, [...(countries.get(country) ?? []), row]);
  }
  for (const [country, rows] of countries) {
    // A group whose country name is empty gets its options without a heading.
    if (country && countries.size > 1) hintLine(card, country);
    const options = rows.map((row) => {
      const [water, place] = venueLines(row, lang);
      return opt(water, place, row.id === prefs.venue, () => choose(game, { venue: row.id }));
    });
    gridEl(card).append(...options);
  }
}
