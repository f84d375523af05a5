/*
 * Settles venue and boat class at once and returns a voyage whose functions startRace calls later:
 * shine, then makeRace, then ghosts. The other preferences are read only when those functions run.
 */
import { CLASS_IDS } from '#race/sim/classes';
import { ghostKey } from '#race/sim/ghost';
import { Race } from '#race/sim/race';
import type { ClassId } from '#race/sim/types';
import { windKey } from '#race/sim/wind';
import type { WorldVenue } from '#race/world/world';
import { ruleText } from '#texts/ruletext';
import { t } from '#texts/strings';
import type { Game } from '../game';
import type { GamePrefs } from '../prefs';
import { HOME_VENUE } from '../venues';
import type { Voyage } from '../voyage';
import { ghostsOf } from './ghosts';
import { lapCode, seedFor, todFor, windFor } from './nextrace';
import { NoStart } from './nostart';

/** A race as the player chose it, at a place that the game has and in a boat that fits there. */
export function planSolo(game: Game): Voyage {
  const { prefs, venues } = game;
  const chosen = venues.find(prefs.venue);
  const venue = chosen ?? venues.find(HOME_VENUE) ?? venues.rows[0];
  if (!venue) throw new NoStart('loadFail');
  // Written back because seedFor and ghostsOf go by the preferences or the race's venue, which
  // must agree. The class is not: prefs.cls keeps the player's pick.
  prefs.venue = venue.id;
  const fits = (cls: ClassId) => venues.fitsAt(venue.id, cls);
  // Without a fit for the pick, the first fitting class in CLASS_IDS is taken, and 'optimist' if
  // none fits.
  const cls = fits(prefs.cls) ? prefs.cls : (CLASS_IDS.find(fits) ?? 'optimist');
  return {
    kind: 'solo',
    venue,
    note: !chosen ? t('venueNotInGame') : cls !== prefs.cls ? t('clsNoFit') : undefined,
    shine: (world) => world.setTimeOfDay(todFor(prefs)),
    makeRace: (place) => makeRace(game, place, cls),
    ghosts: (race) => ghostsOf(game, race),
  };
}

function makeRace(game: Game, { id, map, focus }: WorldVenue, cls: ClassId): Race {
  const { prefs } = game;
  const seed = seedFor(game);
  const laps = lapCode(prefs);
  const race = new Race({
    venue: id,
    map,
    focus,
    cls,
    seed,
    fmt: laps === 0 ? 'quick' : 'full',
    laps: laps || 1,
    rig: cls === 'ilca' ? prefs.rig : undefined,
    windParams: windFor(prefs),
    ...asChosen(prefs),
    ruleText,
  });
  // A quick race has laps 0 here although Race is given 1, so the key is built from the code and
  // not the lap count. ghostsOf looks up the best and last ghosts by this key.
  race.key = ghostKey(id, cls, seed, laps) + windKey(race.windParams);
  return race;
}

function asChosen({ seq, mode, ai, level, assist, sail, nation, hull, accent }: GamePrefs) {
  return { seq, mode, nAI: ai, level, assist, player: { sail, nation, hull, accent } };
}
