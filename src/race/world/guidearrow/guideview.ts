import { hypot } from '#base/numbers';
import './guide.css';

import type { Box } from '#base/freeroom';
import type { BoatClass, BoatState, Point } from '#race/sim/types';
import type { ScreenBox } from '#world/fleet/types';
import type { View } from '#world/scene/scene';
import { type Aim, aim, type ScreenSpot } from './aim';
import { GuideLine } from './line';
import { Pointer } from './pointer';
import { GuideRing } from './ring';
import { toScreen } from './screen';

/** What the view shows of the guide's advice. */
export interface GuideTarget {
  target: Point;
}

/** Nearer than this many hull lengths the ring would lie under the boat. */
const RING_FROM = 1.5;
/** The pointer's circle, and its distance below, px from its middle. */
const POINTER = { half: 28, below: 50 };
/** The pointer aims above the water, m. */
const SPOT_HEIGHT = 0.5;

const scratchSpot: ScreenSpot = { x: 0, y: 0, isBehind: false };
const scratchBoat: ScreenSpot = { x: 0, y: 0, isBehind: false };

/** Shows a beginner the next place to go: a ring on the water, a pointer to it and a line of words. */
export class GuideView {
  on = false;
  /** The part of the window that nothing covers, px; the page keeps it. */
  room: Readonly<Box> = { left: 0, top: 0, right: innerWidth, bottom: innerHeight };
  /** What the pointer shows. */
  readonly state: Aim = { mode: 'off', angle: 0, x: 0, y: 0 };
  /** What the pointer covers with its distance, px. */
  readonly pointerBox: ScreenBox = [0, 0, 0, 0];
  private readonly ring = new GuideRing();
  private readonly pointer = new Pointer();
  private readonly line = new GuideLine();

  constructor(private readonly view: View) {
    view.scene.add(this.ring);
  }

  setOn(on: boolean): void {
    this.on = on;
    document.body.classList.toggle('gdOn', on);
    if (!on) this.hide();
  }

  hide(): void {
    this.ring.visible = false;
    this.pointer.el.hidden = true;
    this.line.el.hidden = true;
    this.state.mode = 'off';
    this.pointerBox.fill(0);
  }

  /** A translated line, or none; `isTurn` for a call to tack or gybe now. */
  say(text: string, isTurn = false): void {
    if (this.on && text) this.line.say(text, isTurn);
    else this.line.el.hidden = true;
  }

  /** Once a frame, with the camera in place; `timeS` is the picture's own clock. */
  frame(
    advice: GuideTarget | null,
    me: Pick<BoatState, 'x' | 'z'> | null,
    { length }: Pick<BoatClass, 'length'>,
    timeS: number,
  ): void {
    if (!this.on || !advice || !me) {
      if (this.state.mode !== 'off' || !this.line.el.hidden) this.hide();
      return;
    }
    const { x, z } = advice.target;
    const metres = hypot(x - me.x, z - me.z);
    const pulse = 0.5 + 0.5 * Math.sin(2 * Math.PI * timeS);
    const water = this.view.swellAt(x, z);
    if (metres > RING_FROM * length) this.ring.show(x, water, z, length, pulse);
    else this.ring.visible = false;
    this.point(x, water + SPOT_HEIGHT, z, me);
    this.pointer.show(this.state, metres);
  }

  dispose(): void {
    this.setOn(false);
    this.ring.dispose();
    this.pointer.el.remove();
    this.line.el.remove();
  }

  private point(x: number, y: number, z: number, me: Point): void {
    const { camera, size, swellAt } = this.view;
    const { width, height } = size;
    // The camera was moved in this frame, and its matrices don't follow by themselves.
    camera.updateMatrixWorld();
    toScreen(camera, x, y, z, width, height, scratchSpot);
    toScreen(camera, me.x, swellAt(me.x, me.z), me.z, width, height, scratchBoat);
    aim(scratchSpot, scratchBoat, this.room, this.state);
    this.pointerBox[0] = this.state.x - POINTER.half;
    this.pointerBox[1] = this.state.y - POINTER.half;
    this.pointerBox[2] = this.state.x + POINTER.half;
    this.pointerBox[3] = this.state.y + POINTER.below;
  }
}
