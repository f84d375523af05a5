import { Color, type Mesh, type Object3D } from 'three';
import type { FleetBoat } from '#world/fleet/boats';
import { sailYZ } from '#world/optimist/sail/plan';
import { type Cloth, luffOf, Tie } from './cloth';
import { DrawnSail } from './drawnsail';
import { clothOf } from './modelcloth';
import type { Placement } from './placement';
import type { RibbonLook, Ribbons } from './ribbons';
import type { Telltales } from './telltales';

const COLORS = {
  starboard: new Color(0x1fe05a),
  port: new Color(0xff3b30),
  leech: new Color(0xff9a1f),
};

/** Metres: a yarn is `length` long, and `perMetre` longer for each metre of luff beyond `from`. Its widths `near` and
 *  `far` are shares of its length. */
const SIZE = { length: 0.36, from: 2, perMetre: 0.05, near: 0.06, far: 0.2 };
/** Shares of a pair's yarn; a stalled ribbon's tip drifts to leeward. */
const LEECH = { length: 0.9, drift: 0.5 };
/** Metres that a yarn stands off the cloth, and more for each of its own. */
const OFF = { least: 0.022, perMetre: 0.03 };
/** The player's yarns shine through so many metres: the cloth between, and for a jib's the mainsail too. */
const THROUGH = { sail: 0.6, jib: 4, opacity: 0.55 };

const scratchSail = new DrawnSail();
const scratchLook: RibbonLook = { color: COLORS.leech, opacity: 1, width: [0, 0], through: 0 };

/** Hangs the telltales of a class onto the sails of its boats, as they are drawn at the moment. */
export class Rig {
  private readonly main: Cloth;
  private readonly jib: Cloth | null;
  private readonly pairs: readonly Tie[];
  private readonly leeches: readonly Tie[];
  private readonly length: number;
  private readonly width: RibbonLook['width'];
  private readonly off: number;

  /** Measures the sails of any boat of the class. */
  constructor({ info, bands, jib }: FleetBoat, place: Placement) {
    this.main = clothOf(bands.map(geometryOf), info.model === 'optimist' ? sailYZ : undefined);
    this.jib = place.on === 'jib' && jib ? clothOf([jib.node.geometry]) : null;
    const carrier = this.jib ?? this.main;
    this.pairs = place.pairs.map(({ u, v }) => new Tie(carrier, u, v));
    this.leeches = place.leeches.map(({ v }) => new Tie(this.main, 1, v));
    this.length = SIZE.length + SIZE.perMetre * Math.max(0, luffOf(carrier) - SIZE.from);
    this.width = [SIZE.near * this.length, SIZE.far * this.length];
    this.off = OFF.least + OFF.perMetre * this.length;
  }

  /** `isClear`: what hangs behind the cloth shines through it. */
  draw(ribbons: Ribbons, boat: FleetBoat, tells: Telltales, opacity: number, isClear: boolean): void {
    const { hi, mid, cloth, jib } = boat;
    const fine = hi?.group.visible ? hi : mid?.group.visible ? mid : null;
    const node = fine?.sailPivot ?? cloth;
    if (!node) return;
    const main = fine ? (fine.sailGeom.getAttribute('position').array as Cloth) : this.main;
    scratchSail.set(node, main, ribbons.eye);
    scratchLook.width = this.width;
    scratchLook.opacity = opacity;
    this.drawLeeches(ribbons, tells);
    if (this.jib && jib) scratchSail.set(jib.node, this.jib, ribbons.eye);
    if (isClear) {
      this.drawPairs(ribbons, tells, opacity * THROUGH.opacity, this.jib ? THROUGH.jib : THROUGH.sail);
    }
    this.drawPairs(ribbons, tells, opacity, 0);
  }

  private drawPairs(ribbons: Ribbons, { pairs }: Telltales, opacity: number, through: number): void {
    scratchLook.opacity = opacity;
    scratchLook.through = through;
    for (let i = 0; i < pairs.length; i++) {
      scratchLook.color = COLORS.starboard;
      ribbons.add(scratchSail.lay(pairs[i]!.s, this.pairs[i]!, this.length, this.off), scratchLook);
      scratchLook.color = COLORS.port;
      ribbons.add(scratchSail.lay(pairs[i]!.p, this.pairs[i]!, this.length, -this.off), scratchLook);
    }
  }

  private drawLeeches(ribbons: Ribbons, { leeches, starWind }: Telltales): void {
    const toLeeward = starWind ? -1 : 1;
    const length = LEECH.length * this.length;
    scratchLook.color = COLORS.leech;
    scratchLook.through = 0;
    for (let i = 0; i < leeches.length; i++) {
      const { tail, stall } = leeches[i]!;
      const drift = toLeeward * stall * LEECH.drift * this.length;
      ribbons.add(scratchSail.lay(tail, this.leeches[i]!, length, toLeeward * this.off, drift), scratchLook);
    }
  }
}

function geometryOf(panel: Object3D): Mesh['geometry'] {
  return (panel as Mesh).geometry;
}
