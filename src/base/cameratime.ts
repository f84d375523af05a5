const MINUTE = 60_000;
/** Phones of one maker name a clip by the moment in UTC; it leads the name. */
const IN_UTC = /^PXL_(20\d\d)(\d\d)(\d\d)_(\d\d)(\d\d)(\d\d)(\d{3})?/i;
const IN_LOCAL_TIME = /(?:^|\D)(20\d\d)(\d\d)(\d\d)[_-](\d\d)(\d\d)(\d\d)(?!\d)/;

/** The moment that a camera wrote into a file's name. `offset` is UTC minus the camera's local time, in minutes. */
export function timeFromName(name: string, offset = 0): number | null {
  const last = name.split(/[/\\]/).at(-1)!;
  const utc = IN_UTC.exec(last);
  if (utc) {
    const [year, month, day, ...time] = fieldsOf(utc);
    return month! <= 12 && day! <= 31 ? Date.UTC(year!, month! - 1, day, ...time) : null;
  }
  const local = IN_LOCAL_TIME.exec(last);
  if (!local) return null;
  const [year, month, day, hour, minute, second] = fieldsOf(local) as [number, ...number[]];
  const isMoment =
    between(month!, 1, 12) && between(day!, 1, 31) && hour! <= 23 && minute! <= 59 && second! <= 59;
  return isMoment ? Date.UTC(year, month! - 1, day, hour, minute, second) + offset * MINUTE : null;
}

function fieldsOf([, ...fields]: RegExpExecArray): number[] {
  return fields.map((field) => Number(field ?? 0));
}

function between(value: number, low: number, high: number): boolean {
  return value >= low && value <= high;
}
