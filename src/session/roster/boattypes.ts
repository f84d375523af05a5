import { t } from '#texts/lang';
import type { BoatRole, ModelKey, RosterEntry } from '../types';

/** Model files by key, relative to the page; the query is the file's version. */
export const MODELS: Readonly<Record<ModelKey, string>> = {
  optimist: '../models/optimist.glb?v=3',
  ilca: '../models/ilca.glb?v=3',
  keelboat: '../models/keelboat.glb?v=5',
  motorboat: '../models/motorboat.glb?v=2',
  buoy: '../models/buoy.glb?v=1',
};

const SAILOR_CLASSES = { optimist: 'Optimist', ilca: 'ILCA', keelboat: 'Keelboat' } as const;
type SailorHull = keyof typeof SAILOR_CLASSES;

const CREWLESS: Record<Exclude<BoatRole, 'sailor'>, { model: ModelKey; label: () => string }> = {
  coach: { model: 'motorboat', label: () => t('Coach boat') },
  committee: { model: 'motorboat', label: () => t('Committee boat') },
  buoy: { model: 'buoy', label: () => t('Mark') },
  station: { model: 'buoy', label: () => t('Station') },
};

/** The role a record names; a missing or unknown one is a sailor's. */
export function roleOf(role: unknown): BoatRole {
  return typeof role === 'string' && Object.hasOwn(CREWLESS, role) ? (role as BoatRole) : 'sailor';
}

function sailorHull(boatType: string | null | undefined): SailorHull | null {
  return boatType && Object.hasOwn(SAILOR_CLASSES, boatType) ? (boatType as SailorHull) : null;
}

export function modelOf(role: string | null | undefined, boatType: string | null | undefined): ModelKey {
  const known = roleOf(role);
  return known === 'sailor' ? (sailorHull(boatType) ?? 'optimist') : CREWLESS[known].model;
}

/** The class as a person reads it, in the page's language; empty for an unknown hull. */
export function clsOf(role: string | null | undefined, boatType: string | null | undefined): string {
  const known = roleOf(role);
  if (known !== 'sailor') return CREWLESS[known].label();
  const hull = sailorHull(boatType);
  return hull ? SAILOR_CLASSES[hull] : '';
}

/** Grouped apart in the boat list, and not drawn unless asked for. */
export function isStation(info: { role: string }): boolean {
  return info.role === 'station' || info.role === 'committee';
}

export interface TypeChoice {
  key: string;
  readonly label: string;
  role: BoatRole;
  boat_type: string | null;
}

/** What a person may say a boat is. */
export const TYPE_CHOICES: readonly TypeChoice[] = [
  { key: 'optimist', label: 'Optimist', role: 'sailor', boat_type: 'optimist' },
  { key: 'ilca', label: 'ILCA / Laser', role: 'sailor', boat_type: 'ilca' },
  { key: 'keelboat', label: 'Keelboat', role: 'sailor', boat_type: 'keelboat' },
  crewlessChoice('coach', 'motorboat'),
  crewlessChoice('committee', null),
  crewlessChoice('buoy', null),
  crewlessChoice('station', null),
];

function crewlessChoice(role: Exclude<BoatRole, 'sailor'>, boatType: string | null): TypeChoice {
  return {
    key: role,
    get label() {
      return CREWLESS[role].label();
    },
    role,
    boat_type: boatType,
  };
}

type TypedBoat = Pick<RosterEntry, 'role' | 'boatType' | 'model'>;

/** The choice a boat is now. */
export function typeKeyOf(info: Pick<TypedBoat, 'role' | 'boatType'>): string {
  const role = roleOf(info.role);
  return role === 'sailor' ? modelOf(role, info.boatType) : role;
}

export interface TypePatch {
  role?: BoatRole | null;
  boat_type?: string | null;
}

/** The request body that makes a boat the choice `key`; null when nothing would change. */
export function typePatch(info: Pick<TypedBoat, 'role' | 'boatType'>, key: string): TypePatch | null {
  const choice = TYPE_CHOICES.find((candidate) => candidate.key === key);
  if (!choice) return null;
  const body: TypePatch = {};
  if (roleOf(info.role) !== choice.role) body.role = choice.role;
  // Without a hull of its own, a choice only clears a hull that the old role implied.
  const impliedHull = info.boatType === 'motorboat' || info.boatType === 'buoy';
  if (choice.boat_type ? info.boatType !== choice.boat_type : impliedHull) body.boat_type = choice.boat_type;
  return Object.keys(body).length > 0 ? body : null;
}

type TypeBefore = Pick<RosterEntry, 'role' | 'boatType'>;

/** Applies such a body in place and answers what `restoreType` needs to undo it. */
export function applyType(info: TypedBoat, body: TypePatch): TypeBefore {
  const before: TypeBefore = { role: info.role, boatType: info.boatType };
  restoreType(info, {
    role: body.role === undefined ? info.role : roleOf(body.role),
    boatType: body.boat_type === undefined ? info.boatType : body.boat_type,
  });
  return before;
}

export function restoreType(info: TypedBoat, before: TypeBefore): void {
  info.role = before.role;
  info.boatType = before.boatType;
  info.model = modelOf(info.role, info.boatType);
}
