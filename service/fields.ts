import { Refusal } from './http';

/** Checks on what callers send. Each gives the value in its type or refuses with a sentence. */
type Fields = Record<string, unknown>;

export function text(fields: Fields, name: string, longest: number): string {
  const value = fields[name];
  if (typeof value !== 'string') throw new Refusal(422, `${name} must be text.`);
  if (value.length > longest) throw new Refusal(422, `${name} must have at most ${longest} characters.`);
  return value;
}

export function flag(fields: Fields, name: string): boolean {
  const value = fields[name];
  if (typeof value !== 'boolean') throw new Refusal(422, `${name} must be true or false.`);
  return value;
}

export function number(fields: Fields, name: string, low: number, high: number): number {
  const value = fields[name];
  if (typeof value !== 'number' || !(value >= low && value <= high)) {
    throw new Refusal(422, `${name} must be a number from ${low} to ${high}.`);
  }
  return value;
}

const LATEST_MOMENT = 8.64e15;

/** A moment in epoch ms, or null to take it back. */
export function momentOrNull(fields: Fields, name: string): number | null {
  return fields[name] === null ? null : number(fields, name, 0, LATEST_MOMENT);
}

export function oneOf<T extends string>(fields: Fields, name: string, choices: readonly T[]): T {
  const value = fields[name];
  if (!choices.includes(value as T)) throw new Refusal(422, `${name} must be one of ${choices.join(', ')}.`);
  return value as T;
}

/** Refuses a body with a field that this route does not have. */
export function onlyFields(fields: Fields, names: readonly string[]): void {
  const stray = Object.keys(fields).find((name) => !names.includes(name));
  if (stray !== undefined) throw new Refusal(422, `Unknown field ${stray.slice(0, 40)}.`);
}

/** A number of the address query; `fallback` where it is not given, and required without one. */
export function queryNumber(
  query: URLSearchParams,
  name: string,
  { low = 0, high = LATEST_MOMENT, fallback }: { low?: number; high?: number; fallback?: number } = {},
): number {
  const given = query.get(name);
  if (given === null || given === '') {
    if (fallback === undefined) throw new Refusal(422, `${name} is missing.`);
    return fallback;
  }
  return number({ [name]: Number(given) }, name, low, high);
}
