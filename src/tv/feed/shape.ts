/** What a record from elsewhere should be like. Of an answer that is not, what fits is kept: a missing field harms no
 *  reader, a wrong one may. */
export type Shape =
  | 'text'
  | 'flag'
  /** Epoch ms. */
  | 'moment'
  /** Any quantity of a race on one water. */
  | 'number'
  | 'latitude'
  | 'longitude'
  | { readonly list: Shape }
  /** With `needs`, a record without them is dropped. */
  | { readonly fields: Readonly<Record<string, Shape>>; readonly needs?: readonly string[] };

const LARGEST = { number: 1e7, moment: 8.64e15, latitude: 90, longitude: 180 };

/** The part of a value that has the shape; undefined when nothing of it does. */
export function fitting(value: unknown, shape: Shape): unknown {
  if (shape === 'text') return typeof value === 'string' ? value : undefined;
  if (shape === 'flag') return typeof value === 'boolean' ? value : undefined;
  if (typeof shape === 'string') {
    return typeof value === 'number' && Math.abs(value) <= LARGEST[shape] ? value : undefined;
  }
  if ('list' in shape) {
    if (!Array.isArray(value)) return undefined;
    return value.map((one) => fitting(one, shape.list)).filter((one) => one !== undefined);
  }
  if (typeof value !== 'object' || value === null) return undefined;
  const record: Record<string, unknown> = {};
  for (const [name, part] of Object.entries(shape.fields)) {
    const kept = fitting((value as Record<string, unknown>)[name], part);
    if (kept !== undefined) record[name] = kept;
  }
  return shape.needs?.some((name) => !(name in record)) ? undefined : record;
}
