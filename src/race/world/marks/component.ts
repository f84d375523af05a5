/*
 * Sets up flags, rings and self-driving marks with their labels, and moves them all once a frame.
 * Flags and rings follow the list of mark ids, while robots and labels are paired by index with
 * the race's automatic marks. For each of those the frame samples swell and wind, updates the
 * model, then projects a point above it and shows the label only if a free place is found.
 */
import { Vector3 } from 'three';
import { clamp } from '#base/numbers';
import type { WindSample } from '#race/sim/types';
import { overlap } from '#world/fleet/labels/layout';
import type { ScreenBox } from '#world/fleet/types';
import { onPicture, Standing } from '../overhead';
import type { Piece, Stage } from '../piece';
import { markCloth } from '../stage/roster';
import { lightFoam } from '../whitewater';
import { MarkFlags } from './flags';
import './labels.css';
import { MarkRings } from './rings';
import { RobotMark } from './robot';

/** Metres above the water and from the camera; the picture's own edge is 1. */
const LABEL = { height: 2.9, seen: 420, edge: 1 };
/** px; measuring a label would cost a page layout. */
const SIZE = { letter: 8.6, rest: 40, height: 40, margin: 4 };
const DEFAULT_LABEL = 'Auto mark';
/** The style draws it: few fonts have the letter. */
const INFO = ' ⓘ';

/**
 * Shared by all marks and overwritten for each one, so nothing may keep hold of them past its own
 * turn.
 */
const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };
const scratchPoint = new Vector3();
const scratchPlace = { x: 0, y: 0 };
const scratchBox: ScreenBox = [0, 0, 0, 0];

/** What lets marks be found, and the marks that drive themselves. */
export function makeMarks(stage: Stage): Piece {
  const { race, fleet, view, labelsEl, lite, wishes, markIds } = stage;
  const flags = new MarkFlags(fleet, markIds);
  const rings = new MarkRings(view.scene, markIds.length);

  // An empty wish falls back to the default as well.
  const text = (wishes.autoLabel || DEFAULT_LABEL).replace(INFO, '');

  function makeLabel(id: string): Standing {
    const element = document.createElement('div');
    element.className = 'lbl auto';
    element.setAttribute('role', 'button');
    element.tabIndex = 0;
    element.textContent = text;
    // The callback is looked up at each tap, so it may be set or replaced after the label is made.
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

  /** Whole in the picture; not under a panel or the guide's pointer, nor on a boat's name, which is worth more. */
  function findPlace({ length }: string): boolean {
    // The width is reckoned from the letter count: "Auto mark" has 9, so 8.6 * 9 + 40 = 117.4 px,
    // half is 58.7, and the centre stays at least 62.7 px from either side.
    const half = (SIZE.letter * length + SIZE.rest) / 2;
    const least = half + SIZE.margin;
    // On a picture narrower than the label the upper bound would fall below the lower one; the
    // inner `max` makes them equal.
    const x = clamp(scratchPlace.x, least, Math.max(least, view.size.width - least));
    // The label rises from its foot, so a foot at 40 px or lower keeps its top inside.
    const y = Math.max(scratchPlace.y, SIZE.height);
    scratchPlace.x = x;
    scratchPlace.y = y;
    scratchBox[0] = x - half;
    scratchBox[1] = y - SIZE.height;
    scratchBox[2] = x + half;
    scratchBox[3] = y;
    if (overlap(scratchBox, wishes.pointer)) return false;
    for (let i = 0; i < wishes.covered.length; i++) {
      if (overlap(scratchBox, wishes.covered[i]!)) return false;
    }
    for (let i = 0; i < fleet.hits.length; i++) if (overlap(scratchBox, fleet.hits[i]!.r)) return false;
    return true;
  }

  return {
    frame({ autoMarks, course: { marks }, wind, t }, dt) {
      const { timeS } = wishes;
      const { position } = view.camera;
      flags.wave(stage.wind, timeS);
      for (let i = 0; i < markIds.length; i++) {
        const { x, z } = marks[markIds[i]!]!;
        // A distance of 0 makes the rings fade out in the view from above.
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
        // The order matters: `onPicture` fills `scratchPlace`, which `findPlace` then shifts and
        // tests, and `standAt` reads the shifted place.
        if (isNear && onPicture(view, scratchPoint, LABEL.edge, scratchPlace) && findPlace(text)) {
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
