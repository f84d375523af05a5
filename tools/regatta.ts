/*
 * Runs batches of simulated races and prints tables of the results, or sails one named race again
 * in detail. A batch spreads its heats over every allowed combination of class, venue, wind and
 * level, hands them to the pool and summarises the reports. A replay rebuilds a single heat from
 * its slash-separated name and can draw its tracks as SVG. Both modes read the options parsed once
 * at the top.
 */
import { writeFile } from 'node:fs/promises';
import { parseArgs } from 'node:util';
import { CLASS_IDS } from '#race/sim/classes';
import type { AiLevel, ClassId } from '#race/sim/types';
import { drawRace } from './regatta/chart';
import { sailAll } from './regatta/pool';
import { type Heat, sailHeat, type VenueId } from './regatta/sail';
import { fleetTable, heatName, levelsOf, levelTable, worstTable } from './regatta/tables';
import { TOWNS } from './venues/towns';

/**
 * The --wind option picks from this list and is compared as text, so 6 matches but 6.0 or 5 leaves
 * no races.
 */
const WINDS = [3, 6, 12];

const HELP = `Sails races of computer sailors and tells how they went.

  npx tsx tools/regatta.ts [--races 243] [--first 1] [--class optimist] [--venue trakai] [--wind 6]
                           [--level hard] [--laps 1] [--worst 12]
                           [--json reports.json]
  npx tsx tools/regatta.ts --replay optimist/trakai/6/hard/1/1 [--svg race.svg]
                           [--boats me,ai3] [--from 60] [--to 120]`;

const { values: args } = parseArgs({
  options: {
    help: { type: 'boolean' },
    races: { type: 'string', default: '243' },
    first: { type: 'string', default: '1' },
    json: { type: 'string' },
    worst: { type: 'string', default: '12' },
    class: { type: 'string' },
    venue: { type: 'string' },
    wind: { type: 'string' },
    level: { type: 'string' },
    laps: { type: 'string', default: '1' },
    replay: { type: 'string' },
    svg: { type: 'string' },
    boats: { type: 'string' },
    from: { type: 'string' },
    to: { type: 'string' },
  },
});

// Help wins over a replay, and a replay over a batch; the batch options are then ignored.
if (args.help) console.log(HELP);
else if (args.replay) await replay(args.replay);
else await regatta();

async function regatta(): Promise<void> {
  const heats = heatList(Number(args.races));
  const began = performance.now();
  const reports = await sailAll(heats, (done) => {
    // Progress goes to stderr, rewriting one line, so that redirected tables stay free of it.
    if (process.stderr.isTTY) process.stderr.write(`\r${done} of ${heats.length}`);
  });
  const realS = (performance.now() - began) / 1000;
  if (args.json) await writeFile(args.json, JSON.stringify(reports));
  // The reports' own realS are added up here, unlike the wall-clock realS above, which shrinks
  // when heats run side by side. Two races of 600 race seconds that took 3 s each give 1200 / 6 =
  // 200, however they were shared out.
  const sum = (of: 'raceS' | 'realS') => reports.reduce((total, report) => total + report[of], 0);
  console.log(
    [
      fleetTable('Class, wind, level', reports, ({ cls, wind, level }) => `${cls} ${wind} m/s ${level}`),
      fleetTable('Venue', reports, ({ venue }) => venue),
      fleetTable('All', reports, () => ''),
      levelTable(reports),
      worstTable(reports, Number(args.worst)),
      `${reports.length} races in ${realS.toFixed(0)} s: ${Math.round(sum('raceS') / sum('realS'))} race seconds a second on one core`,
    ].join('\n\n'),
  );
}

/** The same seeds for every class, venue, wind and level, so that levels can be compared. */
function heatList(count: number): Heat[] {
  const kinds = CLASS_IDS.filter(allowed(args.class)).flatMap((cls) =>
    (Object.keys(TOWNS) as VenueId[]).filter(allowed(args.venue)).flatMap((venue) =>
      WINDS.filter((wind) => allowed(args.wind)(String(wind))).flatMap((wind) =>
        levelsOf(args.level).map((level) => ({
          cls,
          venue,
          wind,
          level,
          laps: Number(args.laps),
        })),
      ),
    ),
  );
  if (!kinds.length) throw new Error(`No such races.\n${HELP}`);
  // Goes through all kinds before the seed rises. With 27 kinds, 243 races give each kind seeds 1
  // to 9; a count that isn't a multiple of the kinds leaves the last seed to the first few of
  // them.
  return Array.from({ length: count }, (_, i) => ({
    ...kinds[i % kinds.length]!,
    seed: Number(args.first) + Math.floor(i / kinds.length),
  }));
}

/**
 * An option that was left out lets everything through.
 */
function allowed(wanted: string | undefined): (one: string) => boolean {
  return (one) => wanted === undefined || one === wanted;
}

async function replay(name: string): Promise<void> {
  // The order of the parts is the format of --replay; laps come before the seed.
  const [cls, venue, wind, level, laps, seed] = name.split('/');
  const heat: Heat = {
    cls: cls as ClassId,
    venue: venue as VenueId,
    wind: Number(wind),
    level: level as AiLevel,
    laps: Number(laps),
    seed: Number(seed),
  };
  // Filled by the callback while the heat is sailed, and read after sailHeat has returned.
  let picture = '';
  const { boats } = sailHeat(heat, (drawing) => {
    // A missing limit becomes infinite. drawRace looks for both infinities to tell a whole race
    // from a cut-out.
    const span: [number, number] = [
      Number(args.from ?? Number.NEGATIVE_INFINITY),
      Number(args.to ?? Number.POSITIVE_INFINITY),
    ];
    picture = drawRace(drawing, args.boats?.split(',') ?? [], span);
  });
  console.log(heatName(heat));
  // The rules are turned into text so that they fit one cell of the table.
  console.table(boats.map((boat) => ({ ...boat, rules: JSON.stringify(boat.rules) })));
  if (!args.svg) return;
  await writeFile(args.svg, picture);
  console.log(`The tracks are in ${args.svg}`);
}
