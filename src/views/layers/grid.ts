import { type BufferGeometry, Mesh, ShaderMaterial, Vector2 } from 'three';
import { angDiff, wrap360 } from '#base/geo';
import { glsl } from '#world/scene/glsl';
import { onlyOnWater } from '#world/scene/onwater';
import type { View } from '#world/scene/scene';
import { LAYER_ORDER } from '../onwater/draworder';
import fragment from './grid.frag.glsl?raw';
import vertex from './grid.vert.glsl?raw';
import { bearingVec, gridSpacing, type PlainPoint } from './layermath';

/** The grid turns with the wind as slowly as this, seconds. */
const TURN_S = 30;
/** How far it reaches, in rungs. */
const REACH = 12;
/** On the map: the spacings to choose from, the least space between rungs, and how much of the map has a grid. */
const MAP = { spacings: [25, 50, 100, 200, 500], leastPx: 40, share: 0.6 };

/** A course's own axis, with a point for the rungs to be counted from. */
export interface GridAxis {
  twd: number | null;
  x?: number;
  z?: number;
}

/** Lines across the wind, called rungs, painted on the surface that the water is drawn with. */
export class Grid extends Mesh<BufferGeometry, ShaderMaterial> {
  private twd: number | null = null;
  private isPinned = false;
  private spacing = 0;
  private readonly scratchVector: [number, number] = [0, 0];

  constructor({ scene, uniforms: { uTime, uDown, uSwell } }: View) {
    const water = scene.getObjectByName('water') as Mesh;
    const material = new ShaderMaterial({
      ...onlyOnWater,
      name: 'layer-grid',
      vertexShader: glsl(vertex),
      fragmentShader: fragment,
      uniforms: {
        uTime,
        uDown,
        uSwell,
        uWaterAt: { value: water.position },
        uOrigin: { value: new Vector2() },
        uToWind: { value: new Vector2() },
        uSpacing: { value: 1 },
        uCentre: { value: new Vector2() },
        uRadius: { value: 1 },
      },
      // It lies exactly on the water's surface: without an offset, rounding would let water through.
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -4,
    });
    super(water.geometry, material);
    this.name = 'layer-grid';
    this.frustumCulled = false;
    this.renderOrder = LAYER_ORDER.grid;
    this.visible = false;
  }

  setAxis({ twd, x = 0, z = 0 }: GridAxis): void {
    this.twd = twd;
    this.pin(x, z);
  }

  followWind(twd: number, dt: number): void {
    const turn = this.twd === null ? 0 : angDiff(this.twd, twd) * Math.min(1, dt / TURN_S);
    this.twd = this.twd === null ? twd : wrap360(this.twd + turn);
  }

  /** Shows it around a place for a camera so far from there. */
  showAround(centre: PlainPoint, distance: number): void {
    this.spacing = gridSpacing(distance, this.spacing);
    this.show(centre, REACH * this.spacing);
  }

  /** Shows it on a map of so many px with `mpp` metres each. */
  showOnMap(centre: PlainPoint, px: number, mpp: number): void {
    const { spacings, leastPx, share } = MAP;
    this.spacing = spacings.find((metres) => metres >= leastPx * mpp) ?? spacings.at(-1)!;
    this.show(centre, Math.max(REACH * this.spacing, share * px * mpp));
  }

  override dispose(): void {
    super.dispose();
    this.material.dispose();
  }

  private show({ x, z }: PlainPoint, radius: number): void {
    // Boats move over the rungs, so these stay where they first were.
    if (!this.isPinned) this.pin(x, z);
    const { uToWind, uSpacing, uCentre, uRadius } = this.material.uniforms;
    (uToWind!.value as Vector2).fromArray(bearingVec(this.twd ?? 0, this.scratchVector));
    (uCentre!.value as Vector2).set(x, z);
    uSpacing!.value = this.spacing;
    uRadius!.value = radius;
    this.visible = true;
  }

  private pin(x: number, z: number): void {
    (this.material.uniforms.uOrigin!.value as Vector2).set(x, z);
    this.isPinned = true;
  }
}
