import { DataTexture, FloatType } from 'three';
import type { Pose } from '#session/types';
import { TAIL_STEP } from './grid';

/** What a slot keeps of each boat: x, z, speed over ground plus one (0 where the boat had no position), and
 *  heading (−1 where it is not known). */
export const FIELDS = 4;

const TEXTURE_WIDTH = 2048;
/** Room made at once when boats join or a live session outgrows the grid. */
const SPARE_BOATS = 8;
const SPARE_SLOTS = 3600;
/** Beyond so many ranges the whole texture is uploaded: the map reads slots for hours and draws none. */
const MOST_RANGES = 200;

type Sampler = (id: string, t: number) => Pose | null;

/** Every boat's track on one grid of seconds, kept where the shader reads it. Slots are sampled when somebody wants
 *  them; a forgotten one keeps its old values until then. */
export class Slots {
  readonly ids: string[] = [];
  texture!: DataTexture;
  /** Slots on the grid. */
  count = 0;
  /** Boats there is room for. */
  room = 0;
  /** Slots side by side in one row of the texture. */
  perRow = 1;
  data!: Float32Array;
  private filled = new Uint8Array(0);
  private isUploaded = false;

  constructor(
    private readonly sample: Sampler,
    public start: number,
    public end: number,
    /** Boats to expect. */
    boats = 1,
  ) {
    this.allocate(slotsBetween(start, end), Math.max(1, boats));
  }

  /** Answers the boat's row. */
  addBoat(id: string): number {
    const row = this.ids.push(id) - 1;
    if (row >= this.room) this.enlarge(this.count, row + SPARE_BOATS);
    this.filled.fill(0);
    return row;
  }

  extend(end: number): void {
    if (end <= this.end) return;
    this.end = end;
    const needed = slotsBetween(this.start, end);
    if (needed > this.count) this.enlarge(needed + SPARE_SLOTS, this.room);
  }

  /** The tracks are new from start to end. */
  reset(start: number, end: number): void {
    if (start === this.start) {
      this.extend(end);
      this.end = end;
      this.filled.fill(0);
      return;
    }
    this.start = start;
    this.end = end;
    this.texture.dispose();
    this.allocate(slotsBetween(start, end), this.room);
  }

  forget(first: number, last: number): void {
    this.filled.fill(0, Math.max(0, first), Math.max(0, last + 1));
  }

  /** Samples what is missing from `first` to `last`, the newest slots first, until some `budget` poses are read. */
  fill(first: number, last: number, budget = Infinity): void {
    const from = Math.max(0, first);
    for (let slot = Math.min(last, this.count - 1); slot >= from && budget > 0; slot--) {
      if (this.filled[slot]) continue;
      this.fillSlot(slot);
      budget -= this.ids.length;
    }
  }

  /** Where a boat's fields in a slot begin; slots off the grid are those at its ends. */
  at(slot: number, row: number): number {
    return (Math.max(0, Math.min(this.count - 1, slot)) * this.room + row) * FIELDS;
  }

  timeOf(slot: number): number {
    return this.start + slot * TAIL_STEP;
  }

  dispose(): void {
    this.texture.dispose();
  }

  private fillSlot(slot: number): void {
    const { data, ids } = this;
    const t = this.timeOf(slot);
    for (let row = 0; row < ids.length; row++) {
      const at = this.at(slot, row);
      const pose = this.sample(ids[row]!, t);
      if (pose) {
        data[at] = pose.x;
        data[at + 1] = pose.z;
        data[at + 2] = 1 + Math.max(0, pose.sog ?? 0);
        data[at + 3] = pose.hdg ?? pose.cog ?? -1;
      } else {
        // A hole is drawn, invisibly, from the next place on: no long triangles reach across the water for it.
        const next = this.at(slot + 1, row);
        data[at] = data[next]!;
        data[at + 1] = data[next + 1]!;
        data[at + 2] = 0;
        data[at + 3] = -1;
      }
    }
    this.filled[slot] = 1;
    this.upload(slot);
  }

  /** The renderer takes the whole texture the first time and the ranges named here from then on. */
  private upload(slot: number): void {
    const { texture } = this;
    texture.needsUpdate = true;
    if (!this.isUploaded) return;
    const size = this.room * FIELDS;
    const start = slot * size;
    const last = texture.updateRanges.at(-1);
    if (last && last.start + last.count === start && slot % this.perRow !== 0) {
      last.count += size;
    } else if (last && start + size === last.start && (slot + 1) % this.perRow !== 0) {
      last.start = start;
      last.count += size;
    } else if (texture.updateRanges.length < MOST_RANGES) {
      texture.addUpdateRange(start, size);
    } else {
      texture.clearUpdateRanges();
      this.isUploaded = false;
    }
  }

  private enlarge(count: number, room: number): void {
    const { data, filled, room: oldRoom, count: oldCount } = this;
    this.texture.dispose();
    this.allocate(count, room);
    this.filled.set(filled);
    const size = oldRoom * FIELDS;
    for (let slot = 0; slot < oldCount; slot++) {
      this.data.set(data.subarray(slot * size, (slot + 1) * size), slot * room * FIELDS);
    }
  }

  private allocate(count: number, room: number): void {
    this.count = count;
    this.room = room;
    this.perRow = Math.max(1, Math.floor(TEXTURE_WIDTH / room));
    const width = this.perRow * room;
    const height = Math.ceil(count / this.perRow);
    const data = new Float32Array(width * height * FIELDS);
    this.data = data;
    this.filled = new Uint8Array(count);
    this.isUploaded = false;
    this.texture = new DataTexture(data, width, height, undefined, FloatType);
    this.texture.onUpdate = () => {
      this.isUploaded = true;
    };
    this.texture.needsUpdate = true;
  }
}

function slotsBetween(start: number, end: number): number {
  return Math.max(2, Math.ceil((end - start) / TAIL_STEP) + 2);
}
