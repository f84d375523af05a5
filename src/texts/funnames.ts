import { FUN_NAMES } from './funnamelist';

export { FUN_NAMES };

/** Which made-up name a boat carries: `i` points into the lists, `n` numbers boats beyond the lists' length. */
export interface FunSlot {
  i: number;
  n: number | null;
}

/** The name of slot `i` in a language, or the empty text when there is no such slot. */
export function funName(i: unknown, n: number | null | undefined, lang: string): string {
  const names = Object.hasOwn(FUN_NAMES, lang) ? FUN_NAMES[lang as keyof typeof FUN_NAMES] : FUN_NAMES.en;
  const name = typeof i === 'number' ? names[i] : undefined;
  if (name === undefined) return '';
  return n ? `${name} ${n}` : name;
}

/** Chooses a slot for each boat; the outcome depends only on the set of ids, so every device agrees. */
export function localFunSlots<Id extends string | number>(ids: Iterable<Id>): Map<Id, FunSlot> {
  const count = FUN_NAMES.en.length;
  const boats = [...new Set(ids)]
    .map((id) => ({ id, text: String(id), hash: hashText(String(id)) }))
    .sort((a, b) => a.hash - b.hash || (a.text < b.text ? -1 : a.text > b.text ? 1 : 0));
  const slots = new Map<Id, FunSlot>();
  const taken = new Set<number>();
  for (const { id, hash } of boats) {
    const home = hash % count;
    if (taken.size === count) {
      slots.set(id, { i: home, n: slots.size + 1 });
      continue;
    }
    let free = home;
    while (taken.has(free)) free = (free + 1) % count;
    taken.add(free);
    slots.set(id, { i: free, n: null });
  }
  return slots;
}

/** 32-bit FNV-1a over whole code points. */
function hashText(text: string): number {
  let hash = 2166136261;
  for (const char of text) hash = Math.imul(hash ^ char.codePointAt(0)!, 16777619);
  return hash >>> 0;
}
