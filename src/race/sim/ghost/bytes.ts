/** The base64url alphabet, by value. */
const B64 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';

/** Most bytes of a number, and the largest that fits. */
const MOST_GROUPS = 7;
const LARGEST = 2 ** 49 - 1;

/** Writes whole numbers, seven bits to a byte, low bits first; a byte's top bit says that more follow. */
export class W {
  readonly b: number[] = [];

  u8(value: number): void {
    this.b.push(value & 255);
  }

  /** Not negative. What is no number counts as 0. */
  vu(value: number): void {
    let rest = Math.min(LARGEST, Math.max(0, Math.round(value) || 0));
    while (rest >= 128) {
      this.b.push(128 + (rest % 128));
      rest = Math.floor(rest / 128);
    }
    this.b.push(rest);
  }

  /** Also negative: these take the odd numbers. */
  vs(value: number): void {
    const whole = Math.round(value);
    this.vu(whole < 0 ? -2 * whole - 1 : 2 * whole);
  }

  u32(value: number): void {
    for (let shift = 0; shift < 32; shift += 8) this.u8(value >>> shift);
  }
}

/** Reads what `W` wrote, and fails past the end. */
export class R {
  private at = 0;

  constructor(private readonly bytes: Uint8Array) {}

  u8(): number {
    const byte = this.bytes[this.at++];
    if (byte === undefined) throw new Error('ghost: short');
    return byte;
  }

  vu(): number {
    let value = 0;
    let unit = 1;
    for (let group = 0; group < MOST_GROUPS; group++) {
      const byte = this.u8();
      value += (byte & 127) * unit;
      if (byte < 128) break;
      unit *= 128;
    }
    return value;
  }

  vs(): number {
    const value = this.vu();
    return value % 2 === 1 ? -(value + 1) / 2 : value / 2;
  }

  u32(): number {
    return (this.u8() | (this.u8() << 8) | (this.u8() << 16) | (this.u8() << 24)) >>> 0;
  }
}

/** Without padding. */
export function toBase64Url(bytes: readonly number[]): string {
  let text = '';
  for (let i = 0; i < bytes.length; i += 3) {
    const left = bytes.length - i;
    const bits = (bytes[i]! << 16) | ((bytes[i + 1] ?? 0) << 8) | (bytes[i + 2] ?? 0);
    text += B64[bits >> 18]! + B64[(bits >> 12) & 63]!;
    if (left > 1) text += B64[(bits >> 6) & 63]!;
    if (left > 2) text += B64[bits & 63]!;
  }
  return text;
}

export function fromBase64Url(text: string): Uint8Array {
  const bytes = new Uint8Array(Math.floor((text.length * 6) / 8));
  let bits = 0;
  let held = 0;
  let count = 0;
  for (let i = 0; i < text.length; i++) {
    const value = B64.indexOf(text[i]!);
    if (value < 0) throw new Error('ghost: bad character');
    bits = ((bits << 6) | value) & 0xffff;
    held += 6;
    if (held < 8) continue;
    held -= 8;
    bytes[count++] = bits >> held;
  }
  return bytes;
}
