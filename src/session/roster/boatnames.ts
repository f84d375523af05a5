import type { CrewName } from '../types';

/** How boats are named. A sailor's own name is never shown, whatever a record carries. */

/** Only from these sources is a `boat_name` the boat's; from others it may be a sailor's own. */
const TRUSTED_HULL_NAMES = new Set<unknown>(['session', 'standing_device', 'standing_boat']);
const PHONE_HANDLE = /^[a-z]+-[a-z]+-\d+(?=$|-)/i;
const BOAT_ID = /^([a-z]{3})-(\d+)$/i;

/** The display name, else the hull's, else the sail number; empty when none may be shown. */
export function crewName(crew: CrewName): string {
  const display = shown(crew.display_name);
  if (display) return display;
  const hull = TRUSTED_HULL_NAMES.has(crew.source) && shown(crew.boat_name);
  if (hull) return hull;
  const sail = shown(crew.sail_number);
  return /^\d+$/.test(sail) ? `Nr ${sail}` : sail;
}

function shown(name: string | null | undefined): string {
  return name && !looksLikeDevice(name) ? name.trim() : '';
}

export function nameOf(id: string, crew: CrewName): { name: string; sail: string } {
  const sail = crew.sail_number?.trim() ?? '';
  return {
    name: crewName(crew) || boatIdLabel(id),
    sail: sail === crew.display_name?.trim() ? '' : sail,
  };
}

/** A handle that a phone was given by itself, such as quiet-harbour-17. */
export function looksLikeDevice(name: string): boolean {
  return PHONE_HANDLE.test(name.trim());
}

export function boatIdLabel(id: string): string {
  const [, letters, digits] = BOAT_ID.exec(id) ?? [];
  if (letters) return `${letters.toUpperCase()} ${digits}`;
  return PHONE_HANDLE.exec(id)?.[0] ?? id;
}

/** What to print on the sail; empty texts leave the place blank. */
export function sailPrint(info: { name: string; sail: string }): { nation: string; number: string } {
  const text = (info.sail || numberInName(info.name.trim())).trim();
  const [, nation, number] = /^([a-z]{3})[\s-]*(\d{1,5})$/i.exec(text) ?? [];
  if (nation && number) return { nation: nation.toUpperCase(), number };
  return { nation: '', number: text.length <= 6 ? text.toUpperCase() : '' };
}

function numberInName(name: string): string {
  if (/^[a-z]{0,3}[\s-]*\d{1,5}$/i.test(name)) return name;
  return /(?:^|\D)(\d{1,5})$/.exec(name)?.[1] ?? '';
}

/** Whether made-up names are chosen in this browser: by the address, else by the stored settings. */
export function namesHidden(storage: Pick<Storage, 'getItem'> | null | undefined, query: string): boolean {
  try {
    const asked = new URLSearchParams(query).get('names');
    if (asked === 'fun' || asked === 'real') return asked === 'fun';
    return JSON.parse(storage?.getItem('ve3d.prefs') ?? 'null')?.names === 'fun';
  } catch {
    return false;
  }
}
