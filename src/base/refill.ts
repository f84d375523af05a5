/** Ends a list that was written over from its start. Emptying and filling it anew would cost new room for it each time. */
export function endAt(list: unknown[], length: number): void {
  if (list.length !== length) list.length = length;
}
