/*
 * Gives each sailed boat of a spinnaker class a cloth, three lines and a pole, and fits them anew
 * in every frame. `fly` first works out the corners in the boat's frame and leaves them in the
 * kite's `flight`; `draw` then reads them from there, so the two must run in that order. Cloth
 * geometry, panel print and the rope and spar materials are shared by all kites, while each has a
 * cloth material in its boat's colour.
 */
import {
  type BufferGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshStandardMaterial,
  type Texture,
  Vector3,
} from 'three';
import type { FleetBoat } from '#world/fleet/boats';
import { glowByDay } from '#world/materials/clothglow';
import { withSkyFill } from '#world/materials/skyfill';
import { fitRod, rodGeometry } from '#world/optimist/optimist';
import type { Piece, Stage } from '../piece';
import { CLEW, HEAD_AFT, spinnakerGeometry } from './cloth';
import { fly, makeFlight } from './flight';
import { panelPrint } from './panels';

/** Share of its colour that shines through the cloth. */
const GLOW = 0.4;
const RADIUS = { line: 0.01, pole: 0.04 };
/** In the boat's frame, metres: where the halyard leaves the mast, and the sheets the deck. */
const HALYARD = new Vector3(0, 9.75, 0.72);
const BLOCK = { port: new Vector3(1, 0.95, -3), starboard: new Vector3(-1, 0.95, -3) };

/**
 * Shared by all kites and overwritten in each `draw`, so nothing may keep a reference to them.
 */
const scratchAcross = new Vector3();
const scratchUp = new Vector3();
const scratchMiddle = new Vector3();

export function makeSpinnakers({ race, fleet }: Stage): Piece | null {
  if (!race.cls.spinnaker) return null;
  const cloth = spinnakerGeometry();
  const panels = panelPrint();
  const rope = withSkyFill(new MeshStandardMaterial({ color: 0x2b2f36, roughness: 1 }));
  const spar = withSkyFill(new MeshStandardMaterial({ color: 0xb9c0c8, roughness: 0.5 }));
  const kites = new Map<string, Kite>();
  for (const { id, kind } of race.boats) {
    // Recorded boats get no kite. Nor do boats that join after this loop has run; `frame` skips
    // them for want of an entry.
    const boat = kind === 'rec' ? null : fleet.get(id);
    if (!boat) continue;
    const kite = new Kite(boat, cloth, panels, rope, spar);
    fleet.pool.take(kite.gear);
    kites.set(id, kite);
  }
  return {
    frame({ boats }, dt) {
      for (const { id, st } of boats) {
        const kite = kites.get(id);
        if (!kite) continue;
        fly(kite.flight, st, dt);
        kite.draw();
      }
    },
    dispose() {
      for (const kite of kites.values()) {
        fleet.pool.release(kite.gear);
        kite.dispose();
      }
      // These go last and once, because every kite draws with them; a kite's own `dispose` must
      // leave them alone.
      for (const shared of [cloth, panels, rope, spar]) shared.dispose();
    },
  };
}

/** A boat's spinnaker with the lines and the pole that hold it. */
class Kite {
  readonly flight = makeFlight();
  readonly gear = new Group();
  private readonly cloth: Mesh<BufferGeometry, MeshStandardMaterial>;
  private readonly halyard: Mesh;
  private readonly port: Mesh;
  private readonly starboard: Mesh;
  private readonly pole: Mesh;

  constructor(
    { att, info }: FleetBoat,
    cloth: BufferGeometry,
    panels: Texture,
    rope: MeshStandardMaterial,
    spar: MeshStandardMaterial,
  ) {
    this.cloth = new Mesh(cloth, kiteMaterial(info.color, panels));
    this.cloth.name = 'spinnaker';
    // `draw` writes the matrix itself. It can be skewed, which position, rotation and scale cannot
    // express, and three.js would otherwise overwrite it from those.
    this.cloth.matrixAutoUpdate = false;
    const line = rodGeometry(RADIUS.line, 4, 1);
    this.halyard = new Mesh(line, rope);
    this.port = new Mesh(line, rope);
    this.starboard = new Mesh(line, rope);
    this.pole = new Mesh(rodGeometry(RADIUS.pole, 8, 1), spar);
    this.gear.add(this.halyard, this.port, this.starboard, this.pole);
    att.add(this.cloth, this.gear);
  }

  draw(): void {
    const { cloth, gear, flight } = this;
    const { isShown, isDragged, head, port, starboard, belly, mast, poleEnd } = flight;
    cloth.visible = isShown;
    // A spinnaker dragged in the water shows its cloth without lines or pole.
    gear.visible = isShown && !isDragged;
    if (!isShown) return;
    // The cloth is stretched and leant so that its own corners come to where they are held.
    const across = scratchAcross.subVectors(port, starboard).divideScalar(2 * CLEW);
    // The clews lie at x = ±0.85 in the cloth's units, hence the division by 1.7 above: corners
    // 3.4 m apart give an `across` of length 2, and 0.85 of that puts each clew 1.7 m from the
    // middle.
    const middle = scratchMiddle.addVectors(port, starboard).divideScalar(2);
    // The head sits at y = 1 and `HEAD_AFT` behind the clews, so it lands at middle + 2 · up −
    // HEAD_AFT · belly. Solving that for the wanted head gives this `up`.
    const up = scratchUp.subVectors(head, middle).addScaledVector(belly, HEAD_AFT).divideScalar(2);
    // The clews are at y = −1, so the origin goes one `up` above their middle. `add` changes
    // `middle` in place; it no longer holds the foot's middle afterwards.
    cloth.matrix.makeBasis(across, up, belly).setPosition(middle.add(up));
    // With automatic updates off, three.js does not notice the new matrix, and the cloth would
    // keep its old world matrix while the boat stands still.
    cloth.matrixWorldNeedsUpdate = true;
    if (isDragged) return;
    fitRod(this.halyard, HALYARD, head);
    fitRod(this.port, BLOCK.port, port);
    fitRod(this.starboard, BLOCK.starboard, starboard);
    fitRod(this.pole, mast, poleEnd);
  }

  dispose(): void {
    this.cloth.removeFromParent();
    this.gear.removeFromParent();
    this.cloth.material.dispose();
  }
}

/**
 * The print is also the emissive map, so the panels show in the glow too instead of being washed
 * over by an even colour. Both sides are drawn because the cloth is a single open sheet.
 */
function kiteMaterial(color: string, panels: Texture): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    color,
    emissive: color,
    emissiveIntensity: GLOW,
    map: panels,
    emissiveMap: panels,
    side: DoubleSide,
    roughness: 1,
  });
  glowByDay(material);
  return material;
}
