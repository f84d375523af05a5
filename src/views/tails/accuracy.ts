import { DataTexture, FloatType, RedFormat } from 'three';

/** A boat's own activity by time slices, as far as it tells how exact its positions were. */
export interface AccuracyAnswer {
  /** `b` counts slices from 1; metres. */
  rows?: { b: number; acc_avg?: number | null }[];
  bins?: number;
  from_ms: number;
  step_ms: number;
}

interface Slices {
  from: number;
  step: number;
  values: Float32Array;
}

const USUAL_BINS = 150;
const NOT_MEASURED = -1;

/** How exact the boats' positions were, slice by slice; the shader reads it as one row of texels per boat. */
export class Accuracy {
  texture = textureOf(USUAL_BINS + 2, 1);
  private readonly boats = new Map<number, Slices>();

  /** The first answer for a boat stays in force. */
  set(row: number, answer: AccuracyAnswer | null | undefined): void {
    if (!Array.isArray(answer?.rows) || this.boats.has(row)) return;
    const values = new Float32Array((answer.bins ?? USUAL_BINS) + 2).fill(NOT_MEASURED);
    for (const { b, acc_avg } of answer.rows) {
      if (typeof acc_avg === 'number' && b in values) values[b] = acc_avg;
    }
    this.boats.set(row, { from: answer.from_ms, step: answer.step_ms, values });
    this.write(row, values);
  }

  /** Metres, or −1. */
  at(row: number, t: number): number {
    const slices = this.boats.get(row);
    if (!slices?.step) return NOT_MEASURED;
    return slices.values[Math.floor((t - slices.from) / slices.step) + 1] ?? NOT_MEASURED;
  }

  slices(row: number): Readonly<Slices> | undefined {
    return this.boats.get(row);
  }

  dispose(): void {
    this.texture.dispose();
  }

  private write(row: number, values: Float32Array): void {
    const { width, height } = this.texture.image;
    if (values.length > width || row >= height) {
      this.texture.dispose();
      this.texture = textureOf(Math.max(width, values.length), Math.max(2 * height, row + 1));
      for (const [boat, slices] of this.boats)
        this.texels.set(slices.values, boat * this.texture.image.width);
    } else {
      this.texels.set(values, row * width);
    }
    this.texture.needsUpdate = true;
  }

  private get texels(): Float32Array {
    return this.texture.image.data as Float32Array;
  }
}

function textureOf(width: number, height: number): DataTexture {
  const texels = new Float32Array(width * height).fill(NOT_MEASURED);
  const texture = new DataTexture(texels, width, height, RedFormat, FloatType);
  texture.needsUpdate = true;
  return texture;
}
