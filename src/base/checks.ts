/** What a value from elsewhere must be like, as from the network or storage; whatever passes has the type. */
export type Check<T> = (value: unknown) => value is T;
export type Checked<C> = C extends Check<infer T> ? T : never;

type Shape = Readonly<Record<string, Check<unknown>>>;
type Optional<S extends Shape> = {
  [K in keyof S]: undefined extends Checked<S[K]> ? K : never;
}[keyof S];
type RecordOf<S extends Shape> = { [K in Exclude<keyof S, Optional<S>>]: Checked<S[K]> } & {
  [K in Optional<S>]?: Checked<S[K]>;
};

export const number: Check<number> = (value): value is number => Number.isFinite(value);

export function whole(low: number, high: number): Check<number> {
  return (value): value is number =>
    Number.isInteger(value) && (value as number) >= low && (value as number) <= high;
}

export function text(form: RegExp): Check<string> {
  return (value): value is string => typeof value === 'string' && form.test(value);
}

export function oneOf<const T extends string | number>(...values: readonly T[]): Check<T> {
  return (value): value is T => values.includes(value as T);
}

export const flag: Check<boolean | 0 | 1> = (value): value is boolean | 0 | 1 =>
  typeof value === 'boolean' || value === 0 || value === 1;

export function maybe<T>(check: Check<T>): Check<T | null | undefined> {
  return (value): value is T | null | undefined => value === undefined || value === null || check(value);
}

export function list<T>(check: Check<T>, most = Number.POSITIVE_INFINITY): Check<T[]> {
  return (value): value is T[] => Array.isArray(value) && value.length <= most && value.every(check);
}

/** As many whole numbers as there are ranges, each in its own. */
export function wholes(ranges: readonly (readonly [low: number, high: number])[]): Check<number[]> {
  const checks = ranges.map(([low, high]) => whole(low, high));
  return (value): value is number[] =>
    Array.isArray(value) && value.length === checks.length && checks.every((check, i) => check(value[i]));
}

/** Fields that are not named may be there, too. */
export function record<S extends Shape>(shape: S): Check<RecordOf<S>> {
  const fields = Object.entries(shape);
  return (value): value is RecordOf<S> =>
    typeof value === 'object' &&
    value !== null &&
    fields.every(([name, check]) => check((value as Record<string, unknown>)[name]));
}

/** An object with names for its fields, whatever they are. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
