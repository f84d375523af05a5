/*
 * Plants a staff with a flag on the model of each mark that the fleet knows, and turns the flags
 * with the wind. All poles share one staff shape, one cloth shape and three materials, which are
 * therefore freed only once, after every pole has been given back to the fleet's pool.
 */
import { CylinderGeometry, DoubleSide, Group, Mesh, MeshStandardMaterial, PlaneGeometry } from 'three';
import type { WindSample } from '#race/sim/types';
import type { Fleet } from '#world/fleet/boats';
import { glowByDay } from '#world/materials/clothglow';
import { withSkyFill } from '#world/materials/skyfill';
import { markBoat } from '../piece';

const DEG = Math.PI / 180;
/** Metres; the staff stands on the mast of the mark's model, which is scaled to the mark's true height. */
const STAFF = { radius: 0.018, sides: 5, height: 2.4, pinHeight: 2.2, model: { foot: 1.6, z: 0.12 } };
const FLAG = { length: 0.5, height: 0.32, below: 0.02 };
const COLOR = { staff: 0x333333, pin: 0xff5b2e, mark: 0xffd23f };
/** Share of its colour that shines through the cloth. */
const GLOW = 0.4;
/** Radians, and rad/s. */
const FLUTTER = { size: 0.25, rate: 3 };

/** Flags that let a small buoy be found among the waves. */
export class MarkFlags {
  /**
   * One metre tall with its foot at the origin, so `scale.y` alone sets the height and the foot
   * stays put.
   */
  private readonly staff = new CylinderGeometry(STAFF.radius, STAFF.radius, 1, STAFF.sides).translate(
    0,
    0.5,
    0,
  );
  /**
   * The hoist edge lies at x = 0, so turning the flag swings it about the staff.
   */
  private readonly cloth = new PlaneGeometry(FLAG.length, FLAG.height).translate(
    FLAG.length / 2,
    -FLAG.height / 2 - FLAG.below,
    0,
  );
  private readonly staffMaterial = withSkyFill(new MeshStandardMaterial({ color: COLOR.staff }));
  private readonly pinMaterial = clothMaterial(COLOR.pin);
  private readonly markMaterial = clothMaterial(COLOR.mark);
  private readonly flags: Mesh[] = [];
  private readonly poles: Group[] = [];

  constructor(
    private readonly fleet: Fleet,
    markIds: readonly string[],
  ) {
    for (const id of markIds) this.hoist(id);
  }

  /** They stream from the wind. */
  wave({ twd }: WindSample, timeS: number): void {
    for (let i = 0; i < this.flags.length; i++) {
      const flutter = FLUTTER.size * Math.sin(FLUTTER.rate * timeS + i);
      // The cloth points along +x at rest. With wind from north, `twd` 0, a turn of -90 degrees
      // points it along +z, which is south. Adding `i` to the phase keeps the flags from
      // fluttering in step.
      this.flags[i]!.rotation.y = -Math.PI / 2 - twd * DEG + flutter;
    }
  }

  dispose(): void {
    for (const pole of this.poles) {
      this.fleet.pool.release(pole);
      pole.removeFromParent();
    }
    this.staff.dispose();
    this.cloth.dispose();
    for (const material of [this.staffMaterial, this.pinMaterial, this.markMaterial]) material.dispose();
  }

  private hoist(id: string): void {
    const buoy = this.fleet.get(markBoat(id));
    // A mark without a model gets no flag, so an index into `flags` need not match one into
    // `markIds`.
    if (!buoy) return;
    const scale = buoy.root.scale.y;
    const height = id === 'pin' ? STAFF.pinHeight : STAFF.height;
    const staff = new Mesh(this.staff, this.staffMaterial);
    staff.scale.y = height;
    const flag = new Mesh(this.cloth, id === 'pin' ? this.pinMaterial : this.markMaterial);
    flag.position.y = height;
    const pole = new Group().add(staff, flag);
    // Cancels the scale of the buoy's root, so that the staff keeps its height in metres. At a
    // scale of 2 the pole shrinks to 0.5, and a 2.4 m staff takes 1.2 model units, putting
    // `mastTop` at 1.6 + 1.2 = 2.8.
    pole.scale.setScalar(1 / scale);
    pole.position.set(0, STAFF.model.foot, STAFF.model.z);
    buoy.root.add(pole);
    // Its name stands there.
    buoy.mastTop.y = STAFF.model.foot + height / scale;
    this.fleet.pool.take(pole);
    this.poles.push(pole);
    this.flags.push(flag);
  }
}

function clothMaterial(color: number): MeshStandardMaterial {
  const material = new MeshStandardMaterial({ color, emissive: color, side: DoubleSide });
  material.emissiveIntensity = GLOW;
  glowByDay(material);
  return material;
}
