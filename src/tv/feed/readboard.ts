/*
 * Turns whatever the service answered into a board the page can work with, or null. The shapes
 * list the known fields, and `fitting` copies only what matches them, so a new field has to be
 * added here before the page can see it. `readBoard` then puts in the viewer's names and settles
 * each boat's status.
 */
import type { BoardRow, RaceBoard } from '#broadcast/board';
import { fitting, type Shape } from './shape';

/**
 * Half a line is no use to a reader: one bad coordinate drops the whole line.
 */
const line: Shape = {
  fields: { aLat: 'latitude', aLon: 'longitude', bLat: 'latitude', bLon: 'longitude' },
  needs: ['aLat', 'aLon', 'bLat', 'bLon'],
};
const named: Shape = { fields: { id: 'text', name: 'text' }, needs: ['id', 'name'] };

/**
 * Only the id is needed, so a bad rank or gap is lost alone and the boat stays. `next` and
 * `finish` fall as a whole when one of their needs is missing, and `sound` relies on that for
 * `finish`.
 */
const row: Shape = {
  fields: {
    boat_id: 'text',
    name: 'text',
    rank: 'number',
    status: 'text',
    leg: 'number',
    legs: 'number',
    next: named,
    dist_next_m: 'number',
    progress_m: 'number',
    gap_m: 'number',
    gap_s: 'number',
    sog_kn: 'number',
    ocs: 'flag',
    ocs_cleared: 'flag',
    finish: { fields: { t_ms: 'moment', elapsed_s: 'number' }, needs: ['t_ms', 'elapsed_s'] },
    splits: { list: { fields: { mark: 'text', lap: 'number', t_ms: 'moment' }, needs: ['mark', 't_ms'] } },
  },
  needs: ['boat_id'],
};

const ladderRow: Shape = {
  fields: {
    boat_id: 'text',
    name: 'text',
    dist_m: 'number',
    over: 'flag',
    on_line: 'flag',
    sog_kn: 'number',
  },
  needs: ['boat_id', 'dist_m'],
};

/**
 * An event stands with a kind and a time alone; readers must expect the boat, place and mark to be
 * missing.
 */
const event: Shape = {
  fields: {
    kind: 'text',
    t_ms: 'moment',
    boat: 'text',
    boats: { list: 'text' },
    name: 'text',
    place: 'number',
    mark: 'text',
    mark_name: 'text',
    lap: 'number',
  },
  needs: ['kind', 't_ms'],
};

/**
 * A bad entry in a list is dropped by itself, but without a valid `t_ms` or a list of boats there
 * is no board. An empty list of boats is enough.
 */
const board: Shape = {
  fields: {
    phase: 'text',
    t_ms: 'moment',
    gun_ms: 'moment',
    all_finished: 'flag',
    confirmed: 'flag',
    twd: 'number',
    wind: { fields: { twd: 'number', mps: 'number' } },
    session: { fields: { name: 'text' } },
    race: { fields: { state: 'text', start_at_ms: 'moment' } },
    lines: { fields: { start: line, finish: line, finish_same: 'flag' } },
    course: {
      fields: {
        marks: {
          list: {
            fields: { id: 'text', name: 'text', lat: 'latitude', lon: 'longitude' },
            needs: ['id', 'name', 'lat', 'lon'],
          },
        },
        entries: { list: { fields: { id: 'text' }, needs: ['id'] } },
      },
    },
    boats: { list: row },
    others: {
      list: {
        fields: { boat_id: 'text', name: 'text', role: 'text', lat: 'latitude', lon: 'longitude' },
        needs: ['boat_id'],
      },
    },
    finish: {
      fields: {
        crossings: { list: { fields: { t_ms: 'moment' }, needs: ['t_ms'] } },
        approach: { list: 'text' },
      },
    },
    ladder: { fields: { gun_ms: 'moment', rows: { list: ladderRow } }, needs: ['gun_ms'] },
    start: { fields: { ocs: { list: 'text' } } },
    events: { list: event },
  },
  needs: ['t_ms', 'boats'],
};

interface FeedAnswer {
  /** Nobody races. */
  training: boolean;
  board: RaceBoard;
}

/** What the service said, as far as it makes sense; null when it is no board at all. Boats are called what `nameOf`
 *  calls them. */
export function readBoard(answer: unknown, nameOf: (id: string) => string | null): FeedAnswer | null {
  // A `training` that is no boolean is merely left out and becomes false below; a board that fails
  // its needs makes the whole answer null.
  const read = fitting(answer, { fields: { training: 'flag', board }, needs: ['board'] });
  if (!read) return null;
  // `fitting` returns unknown; the cast rests on the shapes above agreeing with the `RaceBoard`
  // type, so change both together.
  const { training = false, board: found } = read as Partial<FeedAnswer> & Pick<FeedAnswer, 'board'>;
  // An event without a boat, or with one the viewer has no name for, keeps the service's name.
  // Without events the field is undefined.
  const events = found.events?.map((one) => ({ ...one, name: (one.boat && nameOf(one.boat)) || one.name }));
  // The viewer's name comes first, then the service's, then the id, so a row has a name in any
  // case. `boats` is there because the board's shape needs it.
  const boats = found.boats!.map((one) =>
    sound({ ...one, name: nameOf(one.boat_id) ?? one.name ?? one.boat_id }),
  );
  return { training, board: { ...found, boats, events } };
}

/** Every reader counts on it that who has finished has a time. */
function sound(one: BoardRow): BoardRow {
  // A boat sent as finished whose finish was dropped becomes unknown, as does one without a
  // status.
  const status = one.status === 'finished' && !one.finish ? 'unknown' : (one.status ?? 'unknown');
  return { ...one, status };
}
