/*
 * Draws a race's start, gate and finish lines and hands its marks to the tactical layers. The
 * lines are built once from the course; after that, each frame copies mark positions, wind and
 * best angles into the same objects and then lets the layers advance and draw.
 */
import type { Course, FinishLine, Point } from '#race/sim/types';
import { type ExtraLine, Layers, type LayersFrame } from '#views/layers';
import type { CourseExtras } from '#views/types';
import type { Piece, Stage } from './piece';

const LOOKS = {
  start: { hex: '#ffffff', alpha: 0.85, w: 2.2 },
  gate: { hex: '#ffd23f', alpha: 0.35, w: 1.4, dash: 4 },
  finish: { hex: '#ffffff', alpha: 0.7, w: 1.8, dash: 3 },
} as const;
/** A finish line whose middle lies so near to the start line's is the same one, metres. */
const SAME_LINE = 1;
/** The gap to the leader stands in the page's own list, and dirty air is a piece of its own. */
const ELSEWHERE = new Set(['gap', 'shadow']);

/** A line between two marks, which it follows. */
interface MarkLine extends ExtraLine {
  pts: [[number, number], [number, number]];
  ends: [Point, Point];
}

/** The replay's tactical graphics over this race's course. */
export function makeWaterLayers({ view, fleet, race, markIds, lite, wishes, wind }: Stage): Piece {
  const { course } = race;
  const layers = new Layers({ view, fleet, extras: courseExtras(course, markIds), lite });
  const lines = linesOf(course);
  // Asks the race at each call, so the answer keeps up with the race.
  layers.layFrom = () => race.next();
  layers.extraLines = lines;
  const told: LayersFrame = {
    t: 0,
    dt: 0,
    playing: true,
    wind: { twd: 0, mps: 0 },
    myId: race.me.id,
    camera: view.camera,
    gridAxis: { twd: course.twd, ...course.origin },
  };
  // Null equals no set, so the first frame passes on the choice even when it is empty.
  let shown: ReadonlySet<string> | null = null;

  return {
    frame({ t, vmg }, dt) {
      // Compared by identity: a changed choice must come as a new set, for an id added to the old
      // one would go unnoticed.
      if (shown !== wishes.layersOn) {
        shown = wishes.layersOn;
        layers.setStored([...shown].filter((id) => !ELSEWHERE.has(id)).join());
      }
      // `ends` are the course's own marks, so a mark that has moved takes its line along.
      for (const { pts, ends } of lines) {
        moveTo(pts[0], ends[0].x, ends[0].z);
        moveTo(pts[1], ends[1].x, ends[1].z);
      }
      // The race counts in seconds and the layers in milliseconds: 12.5 becomes 12500.
      told.t = t * 1000;
      told.dt = dt;
      told.wind!.twd = wind.twd;
      told.wind!.mps = wind.tws;
      layers.twaUp = vmg.up.twa;
      layers.twaDown = vmg.down.twa;
      layers.tick(told);
      layers.update3d(view.camera, view.size.width, view.size.height);
    },
    dispose: () => layers.dispose(),
  };
}

function courseExtras({ marks, generic, free }: Course, markIds: readonly string[]): CourseExtras {
  // Without `generic`, each listed id but the pin counts as rounded.
  const isRounded = (id: string) => (generic ? marks[id]!.kind === 'mark' : id !== 'pin');
  const { pin, boat } = marks;
  return {
    hasCourse: !(free && markIds.length === 0),
    countdown: false,
    course: {
      marks: markIds.filter(isRounded).map((id) => marks[id]!),
      lines: pin && boat ? [{ kind: 'start', a: pin, b: boat }] : [],
    },
    // The default array is made anew for each call, so callers that pass none never share one.
    at(place, _t, result = [0, 0]) {
      const { x, z } = place as Point;
      return moveTo(result, x, z);
    },
  };
}

function linesOf({ marks: { pin, boat, G1, G2 }, finish }: Course): MarkLine[] {
  const lines: MarkLine[] = [];
  const add = (look: Omit<ExtraLine, 'pts'>, a: Point, b: Point) => {
    lines.push({
      ...look,
      pts: [
        [a.x, a.z],
        [b.x, b.z],
      ],
      ends: [a, b],
    });
  };
  if (pin && boat) add(LOOKS.start, pin, boat);
  if (G1 && G2) add(LOOKS.gate, G1, G2);
  // Start and finish on one line are drawn once, in the start's look. This is settled when the
  // lines are built, not again as marks move.
  if (finish && !(pin && boat && isOn(finish, pin, boat))) add(LOOKS.finish, finish.a, finish.b);
  return lines;
}

function isOn({ mid }: FinishLine, pin: Point, boat: Point): boolean {
  // Only the middles are compared, not length or direction. With the pin at (0, 0) and the boat at
  // (40, 0), the middle is (20, 0); a finish centred on (20.5, 0.5) is 0.71 m off and counts as
  // the same.
  return Math.hypot(mid.x - (pin.x + boat.x) / 2, mid.z - (pin.z + boat.z) / 2) < SAME_LINE;
}

function moveTo(point: [number, number], x: number, z: number): [number, number] {
  point[0] = x;
  point[1] = z;
  return point;
}
