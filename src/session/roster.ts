import { finiteNumber } from '#base/numbers';
import { readStored } from '#base/storage';
import { type FunSlot, funName, localFunSlots } from '#texts/funnames';
import { lang } from '#texts/lang';
import type { Api } from './api';
import { cutOf, startOf, startSupported } from './cuts';
import { nameOf, namesHidden } from './roster/boatnames';
import { clsOf, modelOf, roleOf } from './roster/boattypes';
import type { CrewName, HiddenBoat, PhoneInfo, Roster, RosterEntry } from './types';

/** One boat as the service lists it; only its id is sure to be there. */
type BoatRow = { boat_id: string } & Readonly<Record<string, unknown>>;

/** Boat colours by position in the roster. */
export const PALETTE = [
  '#e4572e',
  '#2e86de',
  '#f3a712',
  '#29bf12',
  '#a259ff',
  '#ff6fb5',
  '#17becf',
  '#c0392b',
  '#8e9aaf',
  '#00a676',
  '#ff9f1c',
  '#3d5a80',
  '#9b5de5',
  '#f15bb5',
  '#00bbf9',
  '#e07a5f',
] as const;

/** Reads the boats of a session; `fresh` reads past the client's cache. */
export async function loadRoster(api: Api, fresh = false): Promise<Roster> {
  const answer = await api.json<{ boats?: (BoatRow | null)[] } | null>('/boats', { cache: !fresh });
  if (!Array.isArray(answer?.boats)) throw new SyntaxError('The answer has no boats.');
  const rows = answer.boats.filter((row): row is BoatRow => row?.boat_id != null);
  const present = rows.filter((row) => row.state !== 'removed' && row.state !== 'purged');
  const drawn = present.filter((row) => !row.hidden);
  const ownSlots = slotsChosenHere(drawn);
  const entries = drawn.map((row, position) => entryOf(row, position, ownSlots));
  return Object.assign(entries, {
    excluded: rows.length - entries.length,
    hiddenBoats: present.filter((row) => row.hidden).map(hiddenOf),
    startSupported: startSupported(rows),
  });
}

/** The made-up names for a browser that is set to hide the real ones; null when it is not, or when the service has put
 *  made-up names there itself. */
function slotsChosenHere(rows: readonly BoatRow[]): Map<string, FunSlot> | null {
  if (rows.some((row) => Number.isInteger(row.fun_i))) return null;
  if (!namesHidden({ getItem: (key) => readStored(key) }, globalThis.location?.search ?? '')) return null;
  return localFunSlots(rows.map((row) => String(row.boat_id)));
}

function entryOf(row: BoatRow, position: number, ownSlots: Map<string, FunSlot> | null): RosterEntry {
  const id = String(row.boat_id);
  const role = roleOf(row.role);
  const boatType = text(row.boat_type);
  const slot = ownSlots?.get(id) ?? serverSlot(row);
  const madeUp = slot && funName(slot.i, slot.n, lang());
  const crew = ownSlots ? { ...NAMELESS } : crewOf(row);
  if (madeUp) crew.display_name = madeUp;
  return {
    id,
    ...nameOf(id, crew),
    fun: madeUp ? slot : null,
    model: modelOf(role, boatType),
    role,
    color: PALETTE[position % PALETTE.length]!,
    crew,
    photos: finiteNumber(row.vision_n) ?? 0,
    boatType,
    phone: phoneInfo(row),
    cut: cutOf(row),
    start: startOf(row),
    get cls() {
      return clsOf(this.role, this.boatType);
    },
    // Without a setter, assigning to `cls` would throw.
    set cls(_ignored) {},
  };
}

const NAMELESS: Readonly<CrewName> = { display_name: null, boat_name: null, sail_number: null, source: null };

function serverSlot(row: BoatRow): FunSlot | null {
  return Number.isInteger(row.fun_i) ? { i: row.fun_i as number, n: finiteNumber(row.fun_n) } : null;
}

function crewOf(row: BoatRow): CrewName {
  return {
    display_name: (lang() === 'lt' && text(row.display_name_lt)) || text(row.display_name),
    boat_name: text(row.boat_name),
    sail_number: text(row.sail_number),
    source: text(row.crew_source),
  };
}

export function hiddenOf(row: BoatRow): HiddenBoat {
  const id = String(row.boat_id);
  return { id, ...nameOf(id, crewOf(row)), why: text(row.hidden_why), auto: !!row.hidden_auto };
}

/** The phone's last report; null when it said nothing but its codename or the time. */
export function phoneInfo(row: Readonly<Record<string, unknown>>): PhoneInfo | null {
  const identity = (row.phone_identity ?? {}) as Record<string, unknown>;
  const at = Date.parse(text(row.last_t) ?? '');
  const info: PhoneInfo = {
    model: text(row.model) ?? text(row.crew_model) ?? text(identity.model) ?? '',
    codename: text(identity.codename) ?? '',
    scr: row.scr == null ? null : !!row.scr,
    battery: finiteNumber(row.battery_pct) ?? finiteNumber(row.hb_battery),
    tempC: finiteNumber(row.batt_temp_c),
    clkMs: finiteNumber(row.clk_ms),
    at: Number.isFinite(at) ? at : null,
  };
  const silent =
    !info.model && info.scr === null && info.battery === null && info.tempC === null && info.clkMs === null;
  return silent ? null : info;
}

/** A server field as text; null when missing or empty. */
function text(value: unknown): string | null {
  return value == null || value === '' ? null : String(value);
}

/** Gives a boat a new session name, or its default for an empty one; answers the old one. */
export function applyDisplayName(
  info: Pick<RosterEntry, 'id' | 'crew' | 'name' | 'sail'>,
  name: string,
): string {
  const before = info.crew.display_name ?? '';
  info.crew.display_name = name || null;
  Object.assign(info, nameOf(info.id, info.crew));
  return before;
}

/** Whether the viewer may rename and retype boats: `access` is the session's answer to the signed-in user. */
export function mayEdit(
  user: { role?: string | null } | null | undefined,
  access: { can_edit?: unknown } | null | undefined,
): boolean {
  return (user?.role === 'coach' || user?.role === 'admin') && access?.can_edit === true;
}
