import type { TimeOfDay } from '#race/sim/timeofday';
import type { LiveOptions, RaceOptions, RemoteBoat } from '#race/sim/types';
import type { RoomInfo } from '#race/wire/messages';
import type { GamePrefs } from '../prefs';
import { COLOURS, colourIndex } from '../relayline/colours';
import { todFor, windFor } from '../start/nextrace';

type RoomBoat = RoomInfo['boats'][number];

/** Where the first and the last player begin along the start line, and how far apart the two are. */
const LINE = { first: -0.7, width: 1.4 };

/** The room's race as this player's screen makes it: every screen lays the same course from these. */
export function roomRace(
  room: RoomInfo,
  { assist, sail, nation, hull, accent }: GamePrefs,
): Omit<RaceOptions, 'map' | 'focus'> {
  const { venue, cls, seed, fmt, seq, ai, level, boats, fleet } = room;
  return {
    ...{ venue, cls, seed, fmt, seq, level, assist, mode: 'daily', laps: 1, nAI: ai },
    fleetSize: fleet ?? boats.length + ai,
    windParams: windOf(room),
    player: { sail, nation, hull, accent: COLOURS[colourIndex(accent)] },
    live: liveOptions(room),
  };
}

/** The wind and light that a room is made with; null for what its seed brings. */
export function roomEnv(prefs: GamePrefs): string | null {
  const wind = windFor(prefs);
  const tod = todFor(prefs);
  // Every screen has another "now".
  return wind && `${wind};${tod && tod !== 'now' ? tod : 'afternoon'}`;
}

export function windOf({ env }: RoomInfo): string | null {
  return env?.split(';')[0] ?? null;
}

export function todOf({ env }: RoomInfo): TimeOfDay | null {
  return (env?.split(';')[1] as TimeOfDay) ?? null;
}

export function remoteBoat(room: RoomInfo, boat: RoomBoat): RemoteBoat {
  return { id: `h${boat.id}`, sail: shownSail(room, boat), color: COLOURS[boat.col] ?? '#ffffff' };
}

/** Nobody's name crosses the network: the second boat with a number is told apart by a 2 behind it. */
export function shownSail({ boats }: RoomInfo, { id, sail }: RoomBoat): string {
  const place = boats.filter((other) => other.sail === sail).findIndex((other) => other.id === id);
  return place > 0 ? `${sail}·${place + 1}` : sail;
}

function liveOptions(room: RoomInfo): LiveOptions {
  const { boats, you, host } = room;
  const place = boats.findIndex(({ id }) => id === you);
  return {
    meSlot: boats.length > 1 ? LINE.first + (LINE.width * place) / (boats.length - 1) : 0,
    aiRemote: you !== host,
    remotes: boats.filter(({ id }) => id !== you).map((boat) => remoteBoat(room, boat)),
  };
}
