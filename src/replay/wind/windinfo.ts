/*
 * Turns the facts about the wind at one moment into the sheet's markup. With a wind known,
 * windInfo joins a headline, a note on any current, the wind's origin and its uses; otherwise it
 * gives a short loading or unknown text. For a station wind, sourceOf reads the stations out of
 * the raw answer and fleetVerdict decides how the boats' estimate is worded. The helpers pass
 * finished markup to each other as strings, so text from outside has to be escaped where it
 * enters.
 */
import { escapeHtml } from '#base/html';
import type { Units } from '#base/units';
import type { CurrentReading, WindReading } from '#session/types';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import { compassPoint } from './compasspoint';
import { FLEET_WIND_MS, type FleetWind, fleetVerdict } from './fleetwind';
import { type Station, type StationSource, sourceOf } from './stations';

/** What is known of the wind at a moment. */
export interface WindFacts {
  /** The moment, epoch ms. */
  at: number;
  /** The session's first, epoch ms. */
  start: number;
  wind: WindReading | null;
  /**
   * Counts only while wind is null; a known wind is shown in either case.
   */
  isLoading: boolean;
  current: CurrentReading | null;
  fleet: FleetWind | 'loading';
}

const MINUTE = 60_000;
/** The page reads the wind in steps of 10 minutes; a reading stands for so long before and after its own moment. */
const HALF_STEP = 5 * MINUTE;
/** A reading nearer than this to the playhead is one at the playhead, minutes. */
const NOW_MIN = 2;
/**
 * From this distance on, the decimal is dropped.
 */
const WHOLE_KM = 10;

/** Where the wind on show comes from and what it is used for, as markup. */
export function windInfo(facts: WindFacts, units: Units): string {
  const { wind, isLoading, current } = facts;
  if (!wind) return isLoading ? loading() : unknown();
  // A hand-set wind takes the place of the whole station part, the boats' estimate included.
  return [
    big(headline(wind, units)),
    current ? currentNote(current, units) : '',
    wind.manual ? note(setByHand(wind.manual.from_ms, facts.start)) : stationWind(facts, wind),
    heading(t('How this page uses it')),
    note(
      t(
        'It turns the masthead vanes and this box’s vane, puts the sails on the leeward side, moves the waves, colours the tracks by tack (⚙ Tack), and gives the VMG and the tacks / gybes count in the boat card. The speed is the station’s; the boats’ estimate gives a direction only.',
      ),
    ),
  ].join('');
}

function loading(): string {
  return big('—') + note(t('Reading the wind for this moment…'));
}

function unknown(): string {
  return (
    big(t('No wind known')) +
    note(
      t(
        'No station reading reaches this place and time, so the vanes stand still, the sails sit by the heel, and the Tack colours are grey.',
      ),
    )
  );
}

/**
 * The compass point is taken from the rounded degrees, so the two shown values match: 237.2 gives
 * WSW 237°. A null speed leaves the direction alone, while a speed of 0 is still written.
 */
function headline({ twd, mps }: WindReading, units: Units): string {
  const deg = Math.round(twd);
  const direction = `${compassPoint(deg)} ${deg}°`;
  if (mps === null) return direction;
  const inMps = units.kind === 'ms' ? '' : ` <small>(${mps.toFixed(1)} m/s)</small>`;
  return `${direction} · ${units.speed(mps)} ${units.speedUnit}${inMps}`;
}

function currentNote({ dir, mps }: CurrentReading, units: Units): string {
  const values = { deg: bold(Math.round(dir)), speed: bold(units.speed(mps)), unit: units.speedUnit };
  return (
    note(t('Water current set by hand: toward {deg}°, {speed} {unit}.', values)) +
    note(
      t(
        'With a current set, the boat card shows speed and VMG through the water (GPS velocity minus the current); the tracks and the vanes stay on the ground.',
      ),
    )
  );
}

/**
 * A start that is null, 0 or negative means the value holds for the whole session, so the
 * session's own start is shown instead.
 */
function setByHand(from: number | null, start: number): string {
  const isWhole = !from || from <= 0;
  const time = bold(timeText(isWhole ? start : from));
  return sentences(
    t('Set by hand from {time}: this replaces the station wind from then on.', { time }),
    isWhole && t('(the whole session)'),
  );
}

function stationWind({ at, fleet }: WindFacts, wind: WindReading): string {
  // A bucket of 09:35 gives 09:30–09:40.
  const range = bold(`${timeText(wind.bucket - HALF_STEP)}–${timeText(wind.bucket + HALF_STEP)}`);
  const source = sourceOf(wind);
  return [
    note(t('From where the wind blows, for {range}: the page reads the wind in 10-minute steps.', { range })),
    heading(t('Where it comes from')),
    note(stationsNote(source)),
    source.stations.length ? `<ul>${source.stations.map(stationItem).join('')}</ul>` : '',
    source.readAt === null ? '' : note(readingNote(source.readAt, source.isHeld, at)),
    heading(t('The boats’ own estimate')),
    fleet === 'loading' ? note(t('Reading…')) : fleetNotes(fleet, wind, source),
  ].join('');
}

function stationsNote({ stations, isMeasured, isByDistance }: StationSource): string {
  const kind = isMeasured ? t('Source: measured.') : t('Source: a weather model (not a measurement).');
  const n = stations.length;
  if (n < 2) return sentences(t('One weather station.'), kind);
  // The sentence on distance needs isByDistance; otherwise false is passed and sentences drops it.
  return sentences(
    t('Weather stations: {n}, blended by distance from the boats.', { n }),
    isByDistance && t('The nearer, the more it counts.'),
    kind,
  );
}

/**
 * Used directly as the callback of map, hence the unused index. The whole list is needed to tell a
 * lone station, whose share would say nothing. A weight of 0.78 reads 78 %.
 */
function stationItem({ name, km, weight }: Station, _index: number, all: readonly Station[]): string {
  const far =
    km === null ? '' : ` — ${t('{km} km from the boats', { km: km.toFixed(km < WHOLE_KM ? 1 : 0) })}`;
  const share = weight === null || all.length < 2 ? '' : `, ${Math.round(100 * weight)} %`;
  return `<li>${bold(name || t('station'))}${far}${share}</li>`;
}

function readingNote(readAt: number, isHeld: boolean, at: number): string {
  // Positive when the reading is older than the playhead: 09:20 seen from 09:33 gives 13. After
  // rounding, one minute either way still counts as at the playhead.
  const minutes = Math.round((at - readAt) / MINUTE);
  const n = Math.abs(minutes);
  let rel = t('at the playhead');
  if (n >= NOW_MIN) {
    rel = minutes > 0 ? t('{n} min before the playhead', { n }) : t('{n} min after the playhead', { n });
  }
  return sentences(
    t('Reading of {time} ({rel}).', { time: timeText(readAt), rel }),
    isHeld && t('Held from the last reading, none newer.'),
  );
}

/**
 * The order of the checks matters: a failed read also has a null wind, and would otherwise be told
 * as too few tacks.
 */
function fleetNotes(fleet: FleetWind, { twd }: WindReading, { label }: StationSource): string {
  if (fleet.failed) return note(t('Could not be read.'));
  const verdict = fleetVerdict(twd, fleet);
  // Past this return the verdict has its degrees, for a guess as well as for a usable estimate.
  if (!verdict.use && verdict.why === 'none') {
    return note(t('None for this minute: not enough tacks to work one out.'));
  }
  // The estimate covers the five minutes that end at its own minute, so 09:33 gives 09:28–09:33.
  const from = timeText(fleet.at - FLEET_WIND_MS);
  const to = timeText(fleet.at);
  const pct = Math.round(100 * (verdict.conf ?? 0));
  const degrees = Math.round(verdict.deg);
  if (!verdict.use) {
    return note(
      t(
        'From their tacks {from}–{to}: {deg}° but only {pct} % sure — too unsure to use (the coach page drops it too).',
        { from, to, deg: degrees, pct },
      ),
    );
  }
  const deg = sentences(bold(`${degrees}°`), verdict.weak && t('(weak fit)'));
  // A count of 0 also stands for an answer without a number of boats, so the text then leaves the
  // count out.
  const said = fleet.boats
    ? t('From their tacks {from}–{to} (boats: {n}): {deg}, {pct} % sure.', {
        from,
        to,
        n: fleet.boats,
        deg,
        pct,
      })
    : t('From their tacks {from}–{to}: {deg}, {pct} % sure.', { from, to, deg, pct });
  if (!verdict.differ) return note(sentences(said, t('It agrees with the station (within 30°).')));
  const warning = t(
    'Sources differ: {label} {d}° · fleet {deg}. This page draws the station wind; where they differ, the vanes, the sail side and the tack colours follow the station.',
    { label: escapeHtml(label || t('station')), d: Math.round(twd), deg },
  );
  // The label was escaped on its way into the warning, as it comes from the answer; deg is markup
  // already, and escaping it would show its tags.
  return `${note(said)}<p class="wd-warn">${warning}</p>`;
}

/**
 * Callers pass a condition with && for an optional sentence; false and empty texts vanish without
 * leaving a double space.
 */
function sentences(...texts: (string | false)[]): string {
  return texts.filter(Boolean).join(' ');
}

function big(html: string): string {
  return `<p class="wd-big">${html}</p>`;
}

function heading(text: string): string {
  return `<h3>${text}</h3>`;
}

/**
 * Takes markup as it is, as big and heading do, so callers must escape plain text first.
 */
function note(html: string): string {
  return `<p>${html}</p>`;
}

/**
 * Escapes its value, so it is the way in for names and numbers; markup passed here would appear as
 * text.
 */
function bold(value: string | number): string {
  return `<b>${escapeHtml(value)}</b>`;
}
