import type { Clip } from '../types';

/** The boats that a clip shows, in the order in which they come into view. */
export function boatsInView({ in_view }: Clip): string[] {
  return [...new Set(in_view.map(({ boat }) => boat))];
}

/** Whether a boat is in view at a second of the clip. */
export function showsBoat({ in_view }: Clip, id: string, second: number): boolean {
  for (const { boat, from, to } of in_view) if (boat === id && second >= from && second <= to) return true;
  return false;
}

/** The boat that a clip is about: the one it was filmed from, or what a coach filmed. */
export function mainBoat(
  { boat: own, in_view }: Pick<Clip, 'boat' | 'in_view'>,
  second: number,
  roleOf: (id: string) => string | undefined,
): string | null {
  if (own && roleOf(own) !== 'coach') return own;
  const others = in_view.filter(({ boat }) => boat !== own);
  const now = others.find(({ from, to }) => second >= from && second <= to);
  return (now ?? others[0])?.boat ?? own;
}
