/*
 * Draws the row for nation and sail number, where each edit goes straight into the preferences and
 * is saved. sailText joins the two.
 */
import { make } from '#base/elements';
import { t } from '#texts/strings';
import { row } from '../chrome/choices';
import type { Game } from '../game';

/** The country codes to choose from: nothing on a sail is free text. */
const SAIL_NATIONS =
  'LTU LAT EST POL FIN SWE NOR DEN GER NED GBR IRL FRA ESP POR ITA GRE CRO SLO AUT SUI BEL CZE HUN UKR USA CAN AUS NZL BRA ARG JPN'.split(
    ' ',
  );
const MOST_DIGITS = 4;
const DEFAULT_NUMBER = '7';

/** What stands on the player's sail. */
export function sailRow(card: HTMLElement, game: Game): void {
  const { prefs } = game;
  const nations = make('select', { className: 'field' });
  nations.ariaLabel = t('sailNation');
  // The empty value means no nation; sailText then gives '7' rather than 'LTU 7'.
  nations.append(new Option('—', ''), ...SAIL_NATIONS.map((code) => new Option(code)));
  // Set after the options are in, as a select cannot take a value it has no option for.
  nations.value = prefs.nation;
  nations.addEventListener('change', () => {
    prefs.nation = nations.value;
    game.savePrefs();
  });

  const number = make('input', {
    className: 'field',
    inputMode: 'numeric',
    autocomplete: 'off',
    value: prefs.sail,
  });
  number.ariaLabel = t('sailNumber');
  number.addEventListener('input', () => {
    // '12a345' becomes '1234'. An emptied field stays empty for typing on, while prefs.sail falls
    // back to '7'.
    number.value = number.value.replace(/\D/g, '').slice(0, MOST_DIGITS);
    prefs.sail = number.value || DEFAULT_NUMBER;
    game.savePrefs();
  });
  row(card).append(make('span', { className: 'row-name', textContent: t('sailNumber') }), nations, number);
}

/** As the sail reads. */
export function sailText({ nation, sail }: Game['prefs']): string {
  return nation ? `${nation} ${sail}` : sail;
}
