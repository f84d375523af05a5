import { Bone, type BufferGeometry, Group, Mesh } from 'three';
import { SOLE_Y } from './hull/lines';
import { bake } from './parts/bake';
import { vestMat } from './parts/cache';
import { YELLOW } from './parts/palette';
import { weld } from './parts/weld';
import { type PoseOptions, poseSailor } from './pose';
import { buildHelm } from './sailor';
import { SEAT_X, SEAT_Y } from './sailor/clearance';
import { reachOut } from './sailor/reach';
import type { ColorLike, SailorFigure, SailorsBoat } from './types';

interface PersonOptions {
  vest: ColorLike;
  /** Seeds the restlessness. */
  number: number;
  /** Level of detail, 1 the full one. */
  q?: number;
}

/** The Optimist's sailor without the boat: for other boats' crews, and for the water. */
export interface Person extends SailorsBoat {
  /** For the caller to place and to scale. Its origin is where the sailor sits. */
  root: Group;
  figure: SailorFigure;
  /** Where the sailor sits or how far they have come across: 1 to port, −1 to starboard. */
  across: number;
  /** How far a crossing has the seat lowered, metres. */
  duck: number;
  dispose(): void;
}

const scratchReach = { boom: 0, rudder: 0, pull: 0, spread: 1, w01: 0, t: 0 };

/** Metres that a sailor reaches from where they sit. */
const REACH = 1.2;

export function makePerson({ vest, number, q = 1 }: PersonOptions): Person {
  const figure = buildHelm(vest, q);
  const skeleton = weld(figure, { key: `sailor ${q}`, own: vestMat(vest), reach: REACH });
  return { ...bodyOf(figure, number), dispose: () => skeleton.dispose() };
}

/** Lifts the hips of somebody just posed so far above their feet (metres, at most a leg's length), hands held out; `pull`
 *  from 0 to 1 draws one of them in. */
export function raisePerson(person: Person, hips: number, pull: number, t: number): void {
  const { figure } = person;
  scratchReach.pull = pull;
  scratchReach.t = t;
  figure.position.y = hips + SOLE_Y;
  reachOut(person, figure, scratchReach);
  figure.position.y = 0;
}

/** Somebody who sits to port and never moves, for a far view: the buoyancy aid apart, which has a colour of its own. */
export function statue(w01: number, q: number): { body: BufferGeometry; vest: BufferGeometry } {
  const person = bodyOf(buildHelm(YELLOW, q), 1);
  posePerson(person, 0, 0, w01, 0, { dt: 0, helmSide: 1 });
  const meshes: Mesh[] = [];
  person.root.traverse((part) => {
    if (part instanceof Mesh) meshes.push(part);
  });
  const isVest = ({ material }: Mesh) => material === vestMat(YELLOW);
  return {
    body: bake(
      meshes.filter((mesh) => !isVest(mesh)),
      person.root,
    ),
    vest: bake(meshes.filter(isVest), person.root),
  };
}

function bodyOf(figure: SailorFigure, number: number): Omit<Person, 'dispose'> {
  // Stands in for tiller and sheets, which nobody sees here.
  const held = new Bone();
  return {
    root: new Group().add(figure),
    figure,
    across: 1,
    duck: 0,
    number,
    lite: false,
    steer: held,
    ext: held,
    sheetA: held,
    sheetB: held,
    sheetC: held,
    fit: () => {},
  };
}

/** As `poseOptimist` does it; `options.helmSide` names the side to sit for. */
export function posePerson(
  person: Omit<Person, 'dispose'>,
  boom: number,
  heel: number,
  w01: number,
  t: number,
  options: PoseOptions,
): void {
  const { figure } = person;
  poseSailor(person, figure, boom, heel, w01, t, options);
  person.across = figure.position.x / SEAT_X;
  person.duck = SEAT_Y - figure.position.y;
  figure.position.setScalar(0);
}
