/** Index of the last item whose time is at or before t, −1 when there is none; `items` rise in time. */
export function lastAtOrBefore<T>(items: readonly T[], t: number, timeOf: (item: T) => number): number {
  let low = 0;
  let high = items.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (timeOf(items[middle]!) <= t) low = middle + 1;
    else high = middle;
  }
  return low - 1;
}
