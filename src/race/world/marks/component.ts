import { Vector3 } from 'three';
import type { WindSample } from '#race/sim/types';
import { onPicture, Standing } from '../overhead';
import type { Piece, Stage } from '../piece';
import { lightFoam } from '../whitewater';
import { MarkFlags } from './flags';
import './labels.css';
import { MarkRings } from './rings';
import { RobotMark } from './robot';

/** Metres above the water and from the camera; the picture's own edge is 1; about its size in px. */
const LABEL = { height: 2.9, seen: 420, edge: 1.1, halfWidth: 50, px: 40 };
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
      if (key === 'Enter') wishes.onAutoMarkTap?.(id);
    });
    labelsEl.append(element);
    return new Standing(element);
  }

  // The same ones through the whole race, in the same order.
  const robots = race.autoMarks.map(({ id }) => ({
    robot: new RobotMark(id === 'W' ? 1 : 3, fleet, lite),
    label: makeLabel(id),
  }));

  /** A boat's name is worth more. */
  function coversName(): boolean {
    const { x, y } = scratchPlace;
    for (const { r } of fleet.hits) {
      if (x + LABEL.halfWidth > r[0] && x - LABEL.halfWidth < r[2] && y > r[1] && y - LABEL.px < r[3])
        return true;
    }
    return false;
  }

  return {
    frame({ autoMarks, course: { marks }, wind, t }, dt) {
      const { timeS } = wishes;
      const { position } = view.camera;
      flags.wave(stage.wind, timeS);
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
        if (isNear && onPicture(view, scratchPoint, LABEL.edge, scratchPlace) && !coversName()) {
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
