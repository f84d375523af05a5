import type { PlayableClip } from '../types';
import type { ClipTip } from './tip';

interface MapTapsOptions {
  /** The canvas that takes the map's gestures. */
  canvas: HTMLElement;
  tip: ClipTip;
  isMap(): boolean;
  /** The clip whose camera is drawn at a point of the map, px. */
  clipAt(x: number, y: number): PlayableClip | null;
  picked(clip: PlayableClip): void;
}

const TOUCHED_MS = 3500;

/** Opens the clip of a camera on the map. The mouse shows the clip's tip when it hovers, and a click opens it; a
 *  finger's first tap shows the tip, and the second opens it. */
export class MapTaps {
  private isMouse = true;
  private isOver = false;

  constructor(private readonly options: MapTapsOptions) {
    const { canvas } = options;
    // In the capture phase, before the map hears of the press: `tap` must know which kind of pointer it answers.
    canvas.addEventListener('pointerdown', (event) => this.press(event), { capture: true });
    canvas.addEventListener('pointermove', (event) => this.move(event));
    canvas.addEventListener('pointerleave', ({ pointerType }) => pointerType === 'mouse' && this.leave());
  }

  /** A camera was tapped, at a point of the map. */
  tap(clip: PlayableClip, x: number, y: number): void {
    const { canvas, tip, picked } = this.options;
    if (this.isMouse || tip.clip?.id === clip.id) {
      tip.hide();
      picked(clip);
      return;
    }
    const { left, top } = canvas.getBoundingClientRect();
    tip.show(clip, left + x, top + y, TOUCHED_MS);
  }

  private press({ pointerType }: PointerEvent): void {
    this.isMouse = pointerType !== 'touch' && pointerType !== 'pen';
  }

  private move({ pointerType, buttons, clientX, clientY }: PointerEvent): void {
    const { canvas, tip, isMap, clipAt } = this.options;
    if (pointerType !== 'mouse' || buttons || !isMap()) return;
    const { left, top } = canvas.getBoundingClientRect();
    const clip = clipAt(clientX - left, clientY - top);
    if (!clip) {
      this.leave();
      return;
    }
    this.isOver = true;
    canvas.style.cursor = 'pointer';
    tip.show(clip, clientX, clientY);
  }

  private leave(): void {
    if (!this.isOver) return;
    this.isOver = false;
    this.options.canvas.style.cursor = '';
    this.options.tip.hide();
  }
}
