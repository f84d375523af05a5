import { Vector3 } from 'three';
import { clamp } from '#base/numbers';
import type { WindSample } from '#race/sim/types';
import { onPicture, Standing } from '../overhead';
import type { Piece, Stage } from '../piece';
import { markCloth } from '../stage/roster';
import { lensBox } from '../telltales/lens/box';
import { lightFoam } from '../whitewater';
import { MarkFlags } from './flags';
import './labels.css';
import { MarkRings } from './rings';
import { RobotMark } from './robot';

/** Metres above the water and from the camera; the picture's own edge is 1; its height, and what stays free beside it, px;
 *  how often the page is looked at, s. */
const LABEL = { height: 2.9, seen: 420, edge: 1, px: 40, margin: 8, measureS: 0.5 };
const DEFAULT_LABEL = 'Auto mark';
/** The style draws it: few fonts have the letter. */
const INFO = ' ⓘ';

const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };
const scratchPoint = new Vector3();
const scratchPlace = { x: 0, y: 0 };

/** What lets marks be found, and the marks that drive themselves. */
export function makeMarks(stage: Stage): Piece {
  const { race, fleet, view, labelsEl, lite, wishes, markIds } = stage;
  const flags = new MarkFlags(fleet, markIds);
  const rings = new MarkRings(view.scene, markIds.length);

  function makeLabel(id: string): Standing {
    const element = document.createElement('div');
    element.className = 'lbl auto';
    element.setAttribute('role', 'button');
    element.tabIndex = 0;
    element.textContent = (wishes.autoLabel || DEFAULT_LABEL).replace(INFO, '');
    element.addEventListener('click', () => wishes.onAutoMarkTap?.(id));
    element.addEventListener('keydown', ({ key }) => {
      if (key === 'Enter' || key === ' ') wishes.onAutoMarkTap?.(id);
    });
    labelsEl.append(element);
    return new Standing(element);
  }

  // The same ones through the whole race, in the same order.
  const robots = race.autoMarks.map(({ id }) => ({
    robot: new RobotMark(id === 'W' ? 1 : 3, fleet, lite, markCloth(race.course.marks[id]!.kind)),
    label: makeLabel(id),
  }));

  let measuredAt = Number.NEGATIVE_INFINITY;
  let lens: DOMRect | null = null;
  /** Half of the widest label, px. */
  let half = 0;

  function measure(timeS: number): void {
    if (Math.abs(timeS - measuredAt) < LABEL.measureS) return;
    measuredAt = timeS;
    lens = lensBox();
    for (const { label } of robots) half = Math.max(half, label.element.offsetWidth / 2);
  }

  function meets(left: number, top: number, right: number, bottom: number): boolean {
    const { x, y } = scratchPlace;
    return x + half > left && x - half < right && y > top && y - LABEL.px < bottom;
  }

  /** Whole on the page; not where the sail's close-up lies over it, nor on a boat's name, which is worth more. */
  function findPlace(): boolean {
    const least = half + LABEL.margin;
    scratchPlace.x = clamp(scratchPlace.x, least, Math.max(least, innerWidth - least));
    scratchPlace.y = Math.max(scratchPlace.y, LABEL.px);
    if (lens && meets(lens.left, lens.top, lens.right, lens.bottom)) return false;
    for (const { r } of fleet.hits) if (meets(...r)) return false;
    return true;
  }

  return {
    frame({ autoMarks, course: { marks }, wind, t }, dt) {
      const { timeS } = wishes;
      const { position } = view.camera;
      flags.wave(stage.wind, timeS);
      if (autoMarks.length) measure(timeS);
      for (let i = 0; i < markIds.length; i++) {
        const { x, z } = marks[markIds[i]!]!;
        const distance = wishes.cam.mode === 'top' ? 0 : Math.hypot(x - position.x, z - position.z);
        rings.place(i, x, view.swellAt(x, z), z);
        rings.fade(i, distance, dt);
      }
      for (let i = 0; i < autoMarks.length; i++) {
        const mark = autoMarks[i]!;
        const { robot, label } = robots[i]!;
        const { x, z } = mark;
        const waterY = view.swellAt(x, z);
        robot.update(mark, waterY, dt, timeS, wind.at(x, z, t, scratchWind));
        lightFoam(robot.foam, view);
        const isNear = Math.hypot(x - position.x, z - position.z) < LABEL.seen;
        scratchPoint.set(x, waterY + LABEL.height, z);
        if (isNear && onPicture(view, scratchPoint, LABEL.edge, scratchPlace) && findPlace()) {
          label.standAt(scratchPlace.x, scratchPlace.y);
        } else label.show(false);
      }
    },
    dispose() {
      flags.dispose();
      rings.dispose();
      for (const { robot, label } of robots) {
        robot.dispose();
        label.element.remove();
      }
    },
  };
}
