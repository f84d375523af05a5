/** When solid things are drawn, by their `renderOrder`; all others have 0 and may use what is between. See-through
 *  things come after all solid ones, in an order of their own. */
export const DRAW_ORDER = {
  sky: -2,
  /** After all that lies in a hull: nothing below its lid can be drawn any more. See-through things in a boat, such
   *  as bilge water, need an order before this one and `transparent` off, with CustomBlending to blend all the same. */
  hullLid: 8,
  /** Last, so that its costly pixels are not spent behind boats and shores. */
  water: 9,
} as const;
