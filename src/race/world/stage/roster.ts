import type { Race } from '#race/sim/race';
import type { Course, CourseMark, RaceBoat } from '#race/sim/types';
import type { BoatRole, ModelKey, RosterEntry } from '#session/types';
import { t } from '#texts/strings';
import { ghostBoat, type LabelledGhost, markBoat } from '../piece';

const ORANGE = '#ff7a1a';
const YELLOW = '#ffd23f';
const GHOST = { color: '#d8f3ff', hull: '#ffffff' };

/** The marks of the game's own course; its committee boat is a boat. */
const OWN_MARKS = ['W', 'G1', 'G2', 'pin'];

type Row = Pick<RosterEntry, 'id' | 'name' | 'model' | 'role' | 'color'> & Partial<RosterEntry>;

/** Everything of a race that the fleet draws. */
export function raceRoster(
  race: Race,
  ghosts: readonly LabelledGhost[],
  markIds: readonly string[],
): RosterEntry[] {
  const { course, cls, boats, autoIds } = race;
  const rows: Row[] = boats.map((boat) =>
    boat.kind === 'rec' ? recorded(boat, cls.model) : sailing(boat, cls.model),
  );
  ghosts.forEach(({ label }, i) => {
    rows.push({ id: ghostBoat(i), name: label, model: cls.model, role: 'sailor', ...GHOST });
  });
  for (const id of markIds) if (!autoIds.includes(id)) rows.push(mark(course.marks[id]!));
  // A committee boat that was on the water sails among the recorded ones.
  if (course.marks.boat && !boats.some(({ model }) => model === 'motorboat')) {
    rows.push({
      id: markBoat('boat'),
      name: t('markStart'),
      model: 'motorboat',
      role: 'committee',
      color: ORANGE,
    });
  }
  return rows.map(fullRow);
}

export function drawnMarks({ generic, marks }: Pick<Course, 'generic' | 'marks'>): string[] {
  return generic ? Object.keys(marks).filter((id) => id !== 'boat') : OWN_MARKS.filter((id) => marks[id]);
}

function sailing({ id, kind, sail, nation, color, hull }: RaceBoat, model: ModelKey): Row {
  const isMe = kind === 'player';
  return {
    id,
    name: isMe ? t('you') : sail,
    model,
    role: 'sailor',
    color,
    accent: color,
    hull,
    sail: isMe && nation ? `${nation} ${sail}` : sail,
  };
}

function recorded({ id, name, sail, model, recSail, color, hull }: RaceBoat, classModel: ModelKey): Row {
  const role: BoatRole = model === 'buoy' ? 'buoy' : model === 'motorboat' ? 'committee' : 'sailor';
  return {
    id,
    name: name ?? sail,
    model: model ?? classModel,
    role,
    color,
    accent: color,
    hull,
    sail: recSail,
  };
}

function mark({ id, name, kind }: CourseMark): Row {
  const label = name === 'Finish' ? t('markFinish') : name === 'Pin' ? t('markPin') : name;
  const isOrange = kind === 'windward' || kind === 'mark';
  const color = isOrange ? ORANGE : YELLOW;
  return { id: markBoat(id), name: label, model: 'buoy', role: 'buoy', color, hull: markCloth(kind) };
}

/** What a mark is painted in, where it isn't the usual orange: sailors are told of "two yellow buoys". */
export function markCloth(kind: CourseMark['kind']): string | undefined {
  return kind === 'gate' ? YELLOW : undefined;
}

/** A race's boats have nothing of what else a session's roster tells. */
function fullRow(row: Row): RosterEntry {
  return {
    sail: '',
    fun: null,
    crew: { display_name: null, boat_name: null, sail_number: null, source: null },
    photos: 0,
    boatType: row.model,
    phone: null,
    cut: { own: null, eff: null, auto: false, why: '' },
    start: null,
    cls: '',
    ...row,
  };
}
