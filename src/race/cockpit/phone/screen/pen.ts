import { roundRect } from '#base/roundrect';
import type { Written } from '../format';
import { DP_W, type Font, INK, lineAround, mono, sans } from './look';
import { drawPicture, splitPicture } from './pictures';

export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

interface TextLook {
  font?: Font;
  color?: string;
  align?: 'left' | 'center' | 'right';
  /** dp between letters. */
  spacing?: number;
  /** A longer line is squeezed into it. */
  maxWidth?: number;
}

const DEFAULT_FONT = sans(14);
/** Widths are measured once at this size and scaled. */
const MEASURED_SIZE = 100;
/** A picture letter's height and its gap to the words, shares of the text size. */
const PICTURE = { size: 1.15, drop: 0.2, gap: 0.35 };
/** The unit of a number: its size and the gap between them, shares of the number's size; how far under the number its line
 *  stands, a share of its own. */
const UNIT = { size: 0.34, gap: 0.05, below: 1.35 };
/** A digit's height, a share of its size; the most that the size may take of a box's height. */
const DIGIT = { height: 0.73, tallest: 0.92 };

/** Writes and draws on the screen's canvas, in dp. */
export class Pen {
  /** dp. */
  readonly height: number;
  private readonly scale: number;
  private readonly widths = new Map<string, number>();

  constructor(
    readonly ctx: CanvasRenderingContext2D,
    width: number,
    height: number,
  ) {
    this.scale = width / DP_W;
    this.height = height / this.scale;
  }

  /** Clears a strip of the screen and paints it; nothing painted reaches beyond it. */
  strip(top: number, bottom: number, paint: () => void): void {
    const { ctx, scale } = this;
    ctx.save();
    ctx.setTransform(scale, 0, 0, scale, 0, 0);
    ctx.beginPath();
    ctx.rect(0, top, DP_W, bottom - top);
    ctx.clip();
    ctx.fillStyle = INK.bg;
    ctx.fillRect(0, top, DP_W, bottom - top);
    paint();
    ctx.restore();
  }

  /** One line of text; `y` is its baseline. */
  text(text: string, x: number, y: number, look: TextLook = {}): void {
    if (!text) return;
    const { font = DEFAULT_FONT, color = INK.white, align = 'left', spacing = 0, maxWidth } = look;
    const { ctx } = this;
    const [picture, words] = splitPicture(text);
    const aside = picture ? pictureWidth(font, words) : 0;
    const width = Math.min(this.width(text, font, spacing), maxWidth ?? Infinity);
    const left = align === 'left' ? x : align === 'center' ? x - width / 2 : x - width;
    if (picture) {
      const size = PICTURE.size * font.size;
      drawPicture(ctx, picture, left, y + PICTURE.drop * font.size - size, size, color);
    }
    ctx.font = cssFont(font);
    ctx.fillStyle = color;
    ctx.letterSpacing = `${spacing}px`;
    ctx.fillText(words, left + aside, y, maxWidth === undefined ? undefined : width - aside);
    ctx.letterSpacing = '0px';
  }

  width(text: string, font: Font, spacing = 0): number {
    const [picture, words] = splitPicture(text);
    const aside = picture ? pictureWidth(font, words) : 0;
    return aside + (this.widthAt100(words, font) * font.size) / MEASURED_SIZE + spacing * words.length;
  }

  /** Lays a path around a rectangle with round corners. */
  rrect(x: number, y: number, w: number, h: number, r: number): void {
    roundRect(this.ctx, x, y, w, h, r);
  }

  fill(color: string): void {
    this.ctx.fillStyle = color;
    this.ctx.fill();
  }

  stroke(color: string, width = 1): void {
    this.ctx.strokeStyle = color;
    this.ctx.lineWidth = width;
    this.ctx.stroke();
  }

  /** The lines of a text; a word wider than the limit stands alone and runs over. Never empty. */
  wrap(text: string, maxWidth: number, font: Font): string[] {
    const lines: string[] = [];
    let line = '';
    for (const word of text.split(' ')) {
      const longer = line ? `${line} ${word}` : word;
      if (line && this.width(longer, font) > maxWidth) {
        lines.push(line);
        line = word;
      } else {
        line = longer;
      }
    }
    if (line || !lines.length) lines.push(line);
    return lines;
  }

  /** A number as large as its box allows, with its unit beside it, or under it in a box that is tall enough. */
  autoFit([number, unit]: Written, { x, y, w, h }: Box, fill = 0.92, isTall = false): void {
    // A degree sign hangs above whatever else there is, as one writes it.
    const isDegrees = unit.startsWith('°');
    const low = isDegrees ? unit.slice(1).trim() : unit;
    const isBelow = isTall && !isDegrees && unit !== '';
    const font = mono(1, 700);
    const numberAt1 = this.width(number, font);
    const asideAt1 = isBelow || !unit ? 0 : UNIT.gap + UNIT.size * this.width(low || unit, font);
    const heightAt1 = 1 + (isBelow ? UNIT.size * UNIT.below : 0);
    const size = Math.min((w * fill) / (numberAt1 + asideAt1), (DIGIT.tallest * h) / heightAt1);
    const left = x + (w - (numberAt1 + asideAt1) * size) / 2;
    const baseline = lineAround(y + (h - (heightAt1 - 1) * size) / 2, { size });
    this.text(number, left, baseline, { font: mono(size, 700) });
    const look = { font: mono(UNIT.size * size, 700), color: INK.unit };
    const aside = left + (numberAt1 + UNIT.gap) * size;
    if (isDegrees) this.text('°', aside, baseline - DIGIT.height * (1 - UNIT.size) * size, look);
    if (isBelow)
      this.text(low, x + w / 2, baseline + UNIT.size * UNIT.below * size, { ...look, align: 'center' });
    else this.text(low, aside, baseline, look);
  }

  /** All digits are as wide as a 0, so that a running clock fills no memory. */
  private widthAt100(text: string, { weight, face }: Font): number {
    const key = `${weight} ${face} ${text.replace(/\d/g, '0')}`;
    let width = this.widths.get(key);
    if (width === undefined) {
      this.ctx.font = cssFont({ size: MEASURED_SIZE, weight, face });
      width = this.ctx.measureText(text).width;
      this.widths.set(key, width);
    }
    return width;
  }
}

function cssFont({ size, weight, face }: Font): string {
  return `${weight} ${size}px ${face}`;
}

function pictureWidth({ size }: Font, words: string): number {
  return size * (PICTURE.size + (words ? PICTURE.gap : 0));
}
