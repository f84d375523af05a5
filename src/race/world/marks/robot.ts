/*
 * Shows one simulated mark: a buoy model with a blinking light, turning propellers, foam and a
 * waving flag. The model goes into the fleet's pool, while the parts that change by themselves are
 * attached afterwards. Each `update` takes the simulation's position, heading and thrust, adds
 * bobbing that is only for show, and then drives the foam and the flag.
 */
import { type Color, Mesh, MeshBasicMaterial, SphereGeometry } from 'three';
import type { AutoMark, WindSample } from '#race/sim/types';
import type { Fleet } from '#world/fleet/boats';
import { makeMark, releaseMark, SENSOR_Y } from '#world/mark/buoy3d';
import type { MarkModel } from '#world/mark/types';
import { withSkyFill } from '#world/materials/skyfill';
import { Wash } from './wash';

const DEG = Math.PI / 180;
/** Above the wind sensor, metres. */
const LIGHT = { color: 0xfff2c0, radius: 0.045, above: 0.17, z: 0.12 };
/** Radians, and rad/s. */
const BOB = { roll: 0.025, rollRate: 0.9, pitch: 0.02, pitchRate: 0.7 };
const BOW_LIFT = 0.06;
const PROPELLER = { idle: 3, full: 60 };
/** The flag's length and how deep its waves are, metres. */
const FLAG = { length: 0.26, waves: 24, calm: 0.012, perMps: 0.0031, gain: 1.4 };

/** A mark that drives itself, as the simulation moves it. */
export class RobotMark {
  readonly model: MarkModel;
  private readonly light: Mesh;
  private readonly wash: Wash;
  private propellers = 0;

  constructor(
    number: number,
    private readonly fleet: Fleet,
    private readonly lite: boolean,
    cloth?: string,
  ) {
    this.model = makeMark(number, { lite, color: cloth });
    // Heading is applied outermost, so pitch and roll stay about the hull's own axes whichever way
    // it points.
    this.model.rotation.order = 'YXZ';
    // Runs before the light and foam are attached, so their materials get no sky fill.
    this.model.traverse((part) => {
      if (part instanceof Mesh) withSkyFill(part.material);
    });
    const { body, flag } = this.model.userData;
    const { color, radius, above, z } = LIGHT;
    this.light = new Mesh(
      new SphereGeometry(radius, 10, 8),
      new MeshBasicMaterial({ color, toneMapped: false, fog: false }),
    );
    this.light.position.set(0, SENSOR_Y + above, z);
    this.wash = new Wash();
    // The pool draws many models in one call, in shapes that cannot change: the waving flag stays out.
    flag.removeFromParent();
    fleet.pool.take(this.model);
    // Only after the pool has taken the model, so that these parts are not among what it was
    // given.
    body.add(flag, this.light, this.wash.points);
    fleet.group.add(this.model);
  }

  /** The foam's colour, for the caller to set by the daylight. */
  get foam(): Color {
    return this.wash.light;
  }

  update(mark: AutoMark, waterY: number, dt: number, timeS: number, wind: WindSample): void {
    const { model, light, wash } = this;
    const { x, z, hdg, thrust, moving, blink } = mark;
    model.position.set(x, waterY, z);
    // The position shifts the phase, so marks in different places do not bob in step.
    const roll = BOB.roll * Math.sin(BOB.rollRate * timeS + x);
    const pitch = BOB.pitch * Math.sin(BOB.pitchRate * timeS + 0.3 * z);
    // The bow is at +z and north is -z: heading 0 gives half a turn, and heading 90 leaves a
    // quarter turn, toward +x. A negative pitch raises the bow, by 0.06 rad more at full thrust.
    model.rotation.set(-pitch - (moving ? BOW_LIFT * thrust : 0), Math.PI - hdg * DEG, roll);
    // The angle is summed up frame by frame, so a change of thrust alters the speed without a
    // jump.
    this.propellers += dt * (PROPELLER.idle + PROPELLER.full * thrust);
    for (const propeller of model.userData.props) propeller.rotation.z = this.propellers;
    light.visible = blink;
    wash.stream(thrust, timeS);
    this.waveFlag(timeS, wind);
  }

  dispose(): void {
    this.fleet.pool.release(this.model);
    this.model.removeFromParent();
    this.wash.dispose();
    releaseMark(this.model);
  }

  private waveFlag(timeS: number, { twd, tws }: WindSample): void {
    const { model, lite } = this;
    const { flag, flagBase } = model.userData;
    // The flag turns with the hull, so the heading is taken off again to leave it streaming from
    // the wind. The model's rotation must be set first.
    flag.rotation.y = -Math.PI / 2 - twd * DEG - model.rotation.y;
    if (lite) return;
    const points = flag.geometry.getAttribute('position');
    // With 8 m/s of wind: 1.4 * (0.012 + 0.0031 * 8), about 0.05 m at the free end.
    const depth = FLAG.gain * (FLAG.calm + FLAG.perMps * tws);
    for (let i = 0; i < points.count; i++) {
      const out = flagBase[3 * i]!;
      // The last factor is 0 at the staff, which pins the cloth there.
      points.setZ(i, Math.sin(FLAG.waves * out - timeS * (6 + tws)) * depth * (out / FLAG.length));
    }
    points.needsUpdate = true;
  }
}
