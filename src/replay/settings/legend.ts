/*
 * Turns the id of a track meaning into markup that explains its colours, both for the settings
 * sheet and for the box over the picture. `pageLegend` takes the unit and the wind at the playhead
 * from the page, and `legendHtml` needs nothing but its arguments and the colour tables. Callers
 * put the result into `innerHTML`, so words are escaped here.
 */
import './legend.css';

import { escapeHtml } from '#base/html';
import { PALETTE } from '#session/roster';
import { ACC_BANDS, SPD_STOPS, TACK_COLOURS } from '#session/tracks/colors';
import { t } from '#texts/lang';
import { FLAG_COLOURS } from '#views/extras/flags';
import type { ReplayPage } from '../page';

const SAMPLE_BOATS = 4;

/** As of the playhead, and in whole numbers: a legend needs no others. */
export function pageLegend({ units, weather, clock }: ReplayPage, id: string): string {
  const speedText = (mps: number) => `${Math.round(Number(units.speed(mps)))} ${units.speedUnit}`;
  return legendHtml(id, speedText, weather.windAt(clock.t) !== null);
}

/** What the colours of a track meaning say, as markup; `speedText` shows m/s in the viewer's unit. */
export function legendHtml(id: string, speedText: (mps: number) => string, windKnown = true): string {
  switch (id) {
    case 'boat':
      return PALETTE.slice(0, SAMPLE_BOATS).map(dot).join('') + escapeHtml(t('each boat its own colour'));
    case 'speed':
      return speedScale(speedText);
    case 'tack':
      if (!windKnown) return dotted(TACK_COLOURS.none, t('no wind known here — no tack colours'));
      return `${dotted(TACK_COLOURS.stb, t('starboard'))} ${dotted(TACK_COLOURS.port, t('port'))}`;
    case 'man': {
      const flags = `${dotted(FLAG_COLOURS.tack, t('tack'))} ${dotted(FLAG_COLOURS.gybe, t('gybe'))}`;
      return `${flags} · ${escapeHtml(t('−3 m = ground lost'))}`;
    }
    case 'acc':
      // A null bound marks the band for positions without a measurement. Its words are translated
      // here, while the other bands show theirs from the table.
      return ACC_BANDS.map(([bound, colour, words]) =>
        dotted(colour, bound === null ? t('not measured') : words),
      ).join(' ');
    // Reached by 'off', and by an id that has no case above.
    default:
      return escapeHtml(t('no tracks'));
  }
}

function speedScale(speedText: (mps: number) => string): string {
  // The last stop counts as the top of the scale, so the stops have to be in ascending order and
  // the last one above zero.
  const [top] = SPD_STOPS[SPD_STOPS.length - 1]!;
  // Each colour is placed by its share of the top speed: with a top of 4 m/s, a stop at 1 m/s
  // would stand at 25%.
  const stops = SPD_STOPS.map(([mps, colour]) => `${colour} ${Math.round((mps / top) * 100)}%`);
  const scale = `<i class="scale" style="background:linear-gradient(90deg,${stops.join()})"></i>`;
  return `${escapeHtml(speedText(0))} ${scale} ${escapeHtml(`${speedText(top)}+`)}`;
}

/** Kept together where the line breaks. */
function dotted(colour: string, words: string): string {
  return `<span>${dot(colour)}${escapeHtml(words)}</span>`;
}

function dot(colour: string): string {
  return `<i class="dot" style="background:${colour}"></i>`;
}
