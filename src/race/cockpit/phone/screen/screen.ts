/*
 * Puts the screen together from parts, handing each bottom down as the next one's top. Banners
 * come first, then the fix line, then the numbers; a zoomed number takes precedence over the
 * layout. An open picker replaces the list with one part, which paints the page itself.
 */
import { banners } from './banners';
import { fixLine } from './fixline';
import { foot } from './foot';
import { SAFE_TOP } from './look';
import type { Part } from './parts';
import type { Pen } from './pen';
import { picker } from './picker';
import type { Scene } from './scene';
import { single } from './single';
import { stack } from './stack';
import { statusBar } from './statusbar';
import { zoomed } from './zoomed';

/** Everything on the screen, from the top down. */
export function screenParts(pen: Pen, scene: Scene): Part[] {
  const { zoom, layout, edit } = scene;
  const told = banners(pen, scene);
  // Without a banner the fix line moves up to `SAFE_TOP`.
  const fix = fixLine(scene, told.at(-1)?.bottom ?? SAFE_TOP);
  const top = fix.bottom;
  const numbers = zoom
    ? [zoomed(pen, scene, zoom, top)]
    : layout === 'stack'
      ? stack(pen, scene, top)
      : single(pen, scene, layout, top);
  const page = [statusBar(), ...told, fix, ...numbers, foot(pen, scene)];
  if (!edit) return page;
  return [picker(pen, scene, edit, page)];
}
