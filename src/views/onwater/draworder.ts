/** Before everything else that is see-through: boats' tracks, windows and spray lie over the layers. */
export const LAYER_ORDER = { grid: -3, streaks: -2, strokes: -1 } as const;
