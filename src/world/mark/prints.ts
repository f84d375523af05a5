/*
 * Paints small pictures on canvases and hands them out as textures. Each exported function passes
 * a size and a drawing callback to print, which makes the canvas, runs the callback and wraps the
 * result. Later paint covers earlier, so the order of calls is the order of layers. The helpers
 * fill and write set the colour themselves, while stroke and shore use the one that the caller has
 * set. Each call makes a new texture, which then belongs to the caller.
 */
import { CanvasTexture, SRGBColorSpace } from 'three';

const FONT = 'system-ui, sans-serif';
const NAME = 'Ventrello';
const YELLOW = '#FFD23F';
const ORANGE = '#ff6a3d';

/** Wraps around the marker, its top row at the marker's top. */
export function fabricPrint(number: string, color = ORANGE): CanvasTexture {
  // Compared as text, so the same orange spelt in capitals counts as another colour.
  const isOrange = color === ORANGE;
  const [width, height] = [1024, 512];
  return print(width, height, 4, (pen) => {
    const shade = pen.createLinearGradient(0, 0, 0, height);
    shade.addColorStop(0, 'rgba(212, 33, 0, 0)');
    shade.addColorStop(1, 'rgba(212, 33, 0, 0.3)');
    fill(pen, color, 0, 0, width, height);
    fill(pen, shade, 0, 0, width, height);
    for (let x = 0; x < width; x += 128) {
      fill(pen, 'rgba(120, 30, 10, 0.22)', x, 0, 3, height);
      fill(pen, 'rgba(255, 255, 255, 0.10)', x + 4, 0, 2, height);
    }
    fill(pen, isOrange ? YELLOW : '#ffffff', 0, 150, width, 70);
    // Each line overlaps the band, which spans 150 to 220, by one pixel, so no gap shows between
    // them.
    for (const y of [146, 219]) fill(pen, 'rgba(255, 255, 255, 0.85)', 0, y, width, 5);

    const ink = isOrange ? '#ffffff' : '#06263a';
    pen.textAlign = 'center';
    pen.textBaseline = 'middle';
    // At 256 and 768 of 1024 pixels, half a turn apart, so the number shows on two opposite sides.
    for (const x of [width / 4, (3 * width) / 4]) {
      write(pen, number, x, 330, ink, `900 150px ${FONT}`);
      write(pen, NAME, x, 430, ink, `700 34px ${FONT}`);
    }
  });
}

/** Runs around the wind sensor. */
export function logoPrint(): CanvasTexture {
  return print(512, 64, 4, (pen) => {
    fill(pen, '#eef3f2', 0, 0, 512, 64);
    pen.textBaseline = 'middle';
    // The second copy starts 256 pixels, half the width, after the first.
    for (const x of [14, 270]) {
      fill(pen, '#19B8C4', x, 22, 16, 22);
      write(pen, NAME, x + 26, 33, '#26333b', `700 30px ${FONT}`);
    }
  });
}

export function solarPrint(): CanvasTexture {
  return print(128, 128, 1, (pen) => {
    fill(pen, '#0d2c4a', 0, 0, 128, 128);
    pen.strokeStyle = 'rgba(160, 200, 230, 0.45)';
    pen.lineWidth = 1.5;
    for (let at = 0; at < 128; at += 21) {
      stroke(pen, [at, 0], [at, 128]);
      stroke(pen, [0, at], [128, at]);
    }
  });
}

/** A small map of a lake, on which the mark holds its place. */
export function screenPrint(caption: string): CanvasTexture {
  return print(128, 256, 1, (pen) => {
    fill(pen, '#cfeaf0', 0, 0, 128, 256);
    pen.fillStyle = '#9ccf8f';
    shore(pen, 0, [128, 40], [60, 70], [0, 50]);
    shore(pen, 256, [128, 220], [50, 200], [0, 230]);

    pen.strokeStyle = 'rgba(6, 38, 58, 0.6)';
    pen.lineWidth = 3;
    pen.setLineDash([6, 5]);
    stroke(pen, [40, 150], [96, 118]);
    // The pale halo goes first so that the dot lies on top.
    for (const [radius, color] of [
      [20, 'rgba(255, 91, 46, 0.25)'],
      [9, '#FF5B2E'],
    ] as const) {
      pen.fillStyle = color;
      pen.beginPath();
      pen.arc(40, 150, radius, 0, 2 * Math.PI);
      pen.fill();
    }
    pen.textAlign = 'center';
    write(pen, caption, 64, 30, '#06263A', `bold 20px ${FONT}`, 120);
  });
}

type Pen = CanvasRenderingContext2D;
type Point = [x: number, y: number];

function print(width: number, height: number, anisotropy: number, draw: (pen: Pen) => void): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  // The callback must finish painting before it returns; strokes made after the upload would not
  // reach the texture by themselves.
  draw(canvas.getContext('2d')!);
  const texture = new CanvasTexture(canvas);
  // Canvas colours are sRGB; untagged they would be taken as linear values and look too pale.
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = anisotropy;
  return texture;
}

function fill(
  pen: Pen,
  paint: string | CanvasGradient,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  pen.fillStyle = paint;
  pen.fillRect(x, y, width, height);
}

function write(
  pen: Pen,
  text: string,
  x: number,
  y: number,
  color: string,
  font: string,
  widest?: number,
): void {
  pen.fillStyle = color;
  pen.font = font;
  pen.fillText(text, x, y, widest);
}

function stroke(pen: Pen, from: Point, to: Point): void {
  pen.beginPath();
  pen.moveTo(...from);
  pen.lineTo(...to);
  pen.stroke();
}

/** Land between an edge of the screen and a curve. */
function shore(pen: Pen, edge: number, from: Point, pull: Point, to: Point): void {
  // The fill itself closes the shape, from the curve's end back to the start.
  pen.beginPath();
  pen.moveTo(0, edge);
  pen.lineTo(128, edge);
  pen.lineTo(...from);
  pen.quadraticCurveTo(...pull, ...to);
  pen.fill();
}
