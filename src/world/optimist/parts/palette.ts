/**
 * Colours as 0xRRGGBB numbers, kept here for several modules to share.
 */
export const INK = 0x06263a;
export const ORANGE = 0xff5b2e;
export const YELLOW = 0xffd23f;
export const SKIN = 0xedbd96;
