import type { ScreenBox } from '#world/fleet/types';
import type { MapDrawing, ToPx } from '../types';

/** The ground under the picture: its middle in scene metres, metres a px, and its size in px. */
export interface MapGround {
  cx: number;
  cz: number;
  mpp: number;
  w: number;
  h: number;
}

/** A boat as last drawn: its arrow's middle, and its name's tap area if there was room for one. Overlay px. */
export interface MapHit {
  id: string;
  x: number;
  y: number;
  r: ScreenBox | null;
}

/** CSS px of the canvas that panes and bars cover at each side. */
export interface Reserve {
  top: number;
  bottom: number;
  left: number;
  right: number;
}

/** The clips' cameras on the map: what they see lies under the boats, the cameras over them. */
export interface MapVideos extends MapDrawing {
  drawIcons2d(g: CanvasRenderingContext2D, sx: ToPx, sy: ToPx): void;
}
