/** Px. */
const GAP = { edge: 8, card: 6, underCard: 8 };

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

interface LensRoom {
  /** The lens's own extent across the page, and its height. */
  left: number;
  right: number;
  size: number;
  /** Where the top bar ends, and how high a session's timeline under it is; 0 without them. */
  bar: number;
  timeline: number;
  /** The instrument card while it is shown. */
  card: Box | null;
}

/** The page's row for the lens's upper edge: under the top bar, and lower where the instrument card is in the way. */
export function lensTop({ left, right, size, bar, timeline, card }: LensRoom): number {
  const top = Math.max(bar + timeline, GAP.edge);
  const meetsCard =
    card &&
    card.left - GAP.card < right &&
    card.right + GAP.card > left &&
    card.top - GAP.card < top + size &&
    card.bottom + GAP.card > top;
  return Math.round(meetsCard ? Math.ceil(card.bottom) + GAP.underCard : top);
}
