import { KN } from '#race/sim/physics';
import type { TimeOfDay } from '#race/sim/timeofday';
import type { WindField } from '#race/sim/types';
import { parseWind } from '#race/sim/wind';
import { t } from '#texts/strings';

const CARD = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'];

/** A race's wind and light in one line. What the player has not chosen comes from the race's own wind, if there is one. */
export function windSummary(
  params: string | null,
  wind: Pick<WindField, 'twd0' | 'tws0'> | null,
  tod: TimeOfDay | null,
): string {
  const choice = parseWind(params);
  const parts: string[] = [];
  const kn = choice?.kn ?? (wind && wind.tws0 / KN);
  if (kn !== null) parts.push(`${Math.round(kn)} kn${fromText(choice?.dir ?? wind?.twd0)}`);
  if (choice) parts.push(t(`envG_${choice.gust}`), t(`envS_${choice.shift}`));
  else parts.push(t('envSurprise'));
  if (tod) parts.push(t(`tod_${tod}`));
  return parts.join(' · ');
}

function fromText(dir: number | undefined): string {
  if (dir === undefined) return '';
  return ` ${t('w_from').toLowerCase()} ${Math.round(dir)}° ${CARD[Math.round(dir / 45) % CARD.length]}`;
}
