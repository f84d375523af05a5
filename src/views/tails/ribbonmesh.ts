/*
 * Draws the tails of all boats as one instanced mesh whose geometry holds no positions, just a
 * record of floats per boat and an index of quads. Whenever matrices are updated before a picture,
 * it goes through the ribbons, writes a record for those that are shown, and sets the instance
 * count and draw range to match. Records and index are made anew when the slots outgrow them,
 * which has to happen before anything is written. The track points stay in the texture that Slots
 * owns.
 */
import {
  BufferAttribute,
  Color,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferGeometry,
  InstancedInterleavedBuffer,
  InterleavedBufferAttribute,
  Mesh,
  ShaderMaterial,
  Vector3,
} from 'three';
import { ACC_BANDS, SPD_STOPS, TACK_COLOURS } from '#session/tracks/colors';
import { glsl } from '#world/scene/glsl';
import { onlyOnWater } from '#world/scene/onwater';
import type { View } from '#world/scene/scene';
import { waterGeometry } from '#world/scene/water';
import type { Accuracy } from './accuracy';
import { HEAD_N, HEAD_S, HEAD_SUB } from './grid';
import type { TailRibbon } from './ribbon';
import fragment from './ribbon.frag.glsl?raw';
import vertex from './ribbon.vert.glsl?raw';
import type { Slots } from './slots';
import waterSurface from './watersurface.glsl?raw';

/** What the shader reads of each boat, in this order: names and floats. */
const BOAT_FIELDS = { boatPlace: 4, boatRange: 3, boatPaint: 4, boatWidth: 3, boatSlices: 2 };
/**
 * 4 + 3 + 4 + 3 + 2 = 16 floats a boat. `write` fills them at fixed offsets, so a change to a size
 * or to the order above has to be made there too.
 */
const BOAT_FLOATS = Object.values(BOAT_FIELDS).reduce((sum, size) => sum + size, 0);

/** All tails in one draw call: an instance per boat, its points found in the slots by their number. */
export class RibbonMesh extends Mesh<InstancedBufferGeometry, ShaderMaterial> {
  /** The moment drawn, seconds since slot 0. */
  now = 0;
  private boats = new Float32Array(0);
  /**
   * Wraps `boats`, so the two are replaced together. Undefined until the first `gather`, which
   * allocates because `boats` starts empty and the slots have room for at least one boat.
   */
  private boatBuffer: InstancedInterleavedBuffer | undefined;
  private points = 0;
  /** Of the ribbons gathered so far: how many, and the slots of the longest. */
  private taken = 0;
  private longest = 0;

  constructor(
    view: View,
    private readonly ribbons: ReadonlyMap<string, TailRibbon>,
    private readonly slots: Slots,
    private readonly accuracy: Accuracy,
  ) {
    super(new InstancedBufferGeometry(), makeMaterial(view));
    this.name = 'tail-ribbons';
    // Without a position attribute there are no bounds to cull by.
    this.frustumCulled = false;
    this.renderOrder = 1;
  }

  /** Right before a picture is drawn, after everybody has shown or hidden what they want. */
  override updateMatrixWorld(force?: boolean): void {
    super.updateMatrixWorld(force);
    // Matrices of hidden objects are updated too, so a mesh that hid itself for want of tails
    // still gets here and can show itself again.
    if (this.parent?.visible) this.gather();
  }

  /** About how many the last picture drew. */
  get vertices(): number {
    // Six indices make a quad, so a third of them is two vertices a quad: 384 indices count as 128
    // for each boat, however short its own tail.
    return this.visible ? (this.geometry.drawRange.count / 3) * this.geometry.instanceCount : 0;
  }

  override dispose(): void {
    super.dispose();
    this.geometry.dispose();
    this.material.dispose();
  }

  private gather(): void {
    const { slots, accuracy, ribbons, material } = this;
    const { uniforms } = material;
    // Slots makes a new texture when it grows or its start moves, so the uniform is set again for
    // each picture.
    uniforms.uSlots!.value = slots.texture;
    uniforms.uAccuracy!.value = accuracy.texture;
    uniforms.uNow!.value = this.now;
    (uniforms.uGrid!.value as Vector3).set(slots.room, slots.perRow, slots.count);
    // Comes before the counts below, because `allocate` puts in a new geometry whose instance
    // count and draw range are back at their defaults.
    if (this.boats.length < slots.room * BOAT_FLOATS || this.points < slots.count + HEAD_N) this.allocate();

    this.taken = this.longest = 0;
    ribbons.forEach(this.take);
    const { taken: count, longest } = this;
    this.visible = count > 0;
    this.geometry.instanceCount = count;
    // The oldest points of shorter tails fall together.
    const points = 1 + HEAD_SUB * (Math.min(longest, HEAD_S) + 1) + Math.max(0, longest - HEAD_S);
    // One quad fewer than points. If HEAD_SUB were 4 and HEAD_S 10, a longest tail of 30 slots
    // would take 1 + 4 × 11 + 20 = 65 points, so 64 quads and 384 indices.
    this.geometry.setDrawRange(0, 6 * (points - 1));
    this.boatBuffer!.needsUpdate = true;
  }

  /**
   * An arrow function keeps `this` when `forEach` calls it. Records are packed without gaps: if
   * the second of three ribbons is hidden, the third becomes record 1.
   */
  private readonly take = (ribbon: TailRibbon): void => {
    if (!ribbon.mesh.visible || ribbon.drawA === undefined) return;
    this.write(ribbon, this.taken * BOAT_FLOATS);
    this.longest = Math.max(this.longest, ribbon.drawZ! - ribbon.drawA);
    this.taken++;
  };

  private write({ b, row, mat, drawA, drawZ, drawHead }: TailRibbon, at: number): void {
    const { boats, now } = this;
    const { uColor, uAlpha, uW, uK, uLen } = mat.uniforms;
    const slices = this.accuracy.slices(row);
    boats[at] = b.root.position.x;
    boats[at + 1] = b.root.position.z;
    boats[at + 2] = row;
    boats[at + 3] = drawHead ? 1 : 0;
    boats[at + 4] = drawA!;
    boats[at + 5] = drawZ!;
    // How far the head has gone past the last slot, kept below 1. With drawZ at 100, a `now` of
    // 100.4 gives 0.4 and one of 101.2 gives 0.9999.
    boats[at + 6] = drawHead ? Math.max(0, Math.min(0.9999, now - drawZ!)) : 0;
    uColor.value.toArray(boats, at + 7);
    boats[at + 10] = uAlpha.value;
    boats[at + 11] = uW.value;
    boats[at + 12] = uK.value;
    boats[at + 13] = uLen.value;
    // Milliseconds become seconds since slot 0, as in `now`; a 32-bit float would be too coarse
    // for the full time. A boat without slices gets 0 for both values.
    boats[at + 14] = slices ? (slices.from - this.slots.start) / 1000 : 0;
    boats[at + 15] = slices ? slices.step / 1000 : 0;
  }

  private allocate(): void {
    // The size of a buffer on the graphics card is fixed, so larger arrays need a new geometry,
    // and the old one is let go here.
    this.geometry.dispose();
    const geometry = new InstancedBufferGeometry();
    this.boats = new Float32Array(this.slots.room * BOAT_FLOATS);
    this.boatBuffer = new InstancedInterleavedBuffer(this.boats, BOAT_FLOATS).setUsage(DynamicDrawUsage);
    let offset = 0;
    for (const [name, size] of Object.entries(BOAT_FIELDS)) {
      // The fields begin at floats 0, 4, 7, 11 and 14 of a record.
      geometry.setAttribute(name, new InterleavedBufferAttribute(this.boatBuffer, size, offset));
      offset += size;
    }
    this.points = this.slots.count + HEAD_N;
    geometry.setIndex(new BufferAttribute(quads(this.points - 1), 1));
    this.geometry = geometry;
  }
}

/** Two vertices a point, one on each edge. */
function quads(count: number): Uint32Array {
  // 32 bits, since at two vertices a point a 16-bit index would run out beyond 32,768 points.
  const indices = new Uint32Array(6 * count);
  for (let i = 0, at = 0; i < count; i++) {
    // Neighbouring quads share an edge: quad 0 uses vertices 0 to 3 and quad 1 uses 2 to 5, so
    // `count` quads need `count` + 1 points.
    const v = 2 * i;
    indices[at++] = v;
    indices[at++] = v + 2;
    indices[at++] = v + 1;
    indices[at++] = v + 1;
    indices[at++] = v + 2;
    indices[at++] = v + 3;
  }
  return indices;
}

function makeMaterial({ uniforms, scene }: View): ShaderMaterial {
  // These uniform objects are shared with the view, not copied, so a value set there reaches the
  // tails as well.
  const { uTime, uDown, uSwell, uFogNear, uFogFar } = uniforms;
  const colors = (list: readonly string[]) => ({ value: list.map((color) => new Color(color)) });
  const color = (css: string) => ({ value: new Color(css) });
  // The water's position is shared in the same way, provided the water is in the scene by now;
  // otherwise the tails keep a zero vector. The negative polygon offsets draw the ribbons' depth
  // towards the camera, ahead of a surface at the same height.
  return new ShaderMaterial({
    ...onlyOnWater,
    name: 'tails',
    vertexShader: glsl(waterSurface + vertex),
    fragmentShader: glsl(fragment),
    defines: {
      ...waterDisc(),
      FINE: HEAD_SUB,
      FINE_SECONDS: HEAD_S,
      ...numbered('SPEED', SPD_STOPS),
      ...numbered('ACCURACY', ACC_BANDS.slice(0, 4)),
    },
    uniforms: {
      uTime,
      uDown,
      uSwell,
      uFogNear,
      uFogFar,
      uWaterAt: { value: scene.getObjectByName('water')?.position ?? new Vector3() },
      uSlots: { value: null },
      uAccuracy: { value: null },
      uGrid: { value: new Vector3() },
      uNow: { value: 0 },
      uMode: { value: 0 },
      uTwd: { value: -1 },
      uSpeedColors: colors(SPD_STOPS.map((stop) => stop[1])),
      uAccuracyColors: colors(ACC_BANDS.map((band) => band[1])),
      uStarboard: color(TACK_COLOURS.stb),
      uPort: color(TACK_COLOURS.port),
      uNoWind: color(TACK_COLOURS.none),
    },
    side: DoubleSide,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -4,
  });
}

/** SPEED_0, SPEED_1 … for the shader. */
function numbered(name: string, rows: readonly (readonly [number | null, ...unknown[]])[]) {
  // The fixed decimals make each bound a GLSL float: 5 becomes 5.000, and null becomes 0.000.
  return Object.fromEntries(rows.map(([bound], i) => [`${name}_${i}`, (bound ?? 0).toFixed(3)]));
}

/** The shape of the water's disc, as its own first rings show it. */
function waterDisc() {
  const corners = waterGeometry(5).getAttribute('position');
  let sectors = 0;
  // Relies on vertices laid out ring by ring, the first ring lying at x = 0 and each later one
  // starting with a vertex whose x is its radius.
  while (corners.getX(sectors) === 0) sectors++;
  const step = corners.getX(sectors);
  // If the rings began at x = 0, 10 and 21, the steps would be 10 and 11 and the growth 1.1.
  const nextStep = corners.getX(2 * sectors) - step;
  return {
    SECTORS: sectors.toFixed(1),
    RING_STEP: step.toFixed(6),
    RING_GROWTH: (nextStep / step).toFixed(6),
  };
}
