/*
 * Paints a sail's markings on a canvas and hands them back as a three.js texture. All drawing uses
 * a fixed plan of 512 by 512 units, which one scale at the start fits to the requested pixel size.
 * The opaque cloth has to go on first, as it would cover whatever was already there. Window,
 * insignia and lettering are drawn through a helper that presses their heights together by a
 * factor worked out once, when the module loads.
 */
import { CanvasTexture, SRGBColorSpace } from 'three';
import { INK } from '../parts/palette';
import { distance, sailYZ } from './plan';

/** The plan the print is laid out on; x from luff to leech, y from head to foot. */
const PLAN = 512;
const ANISOTROPY = 8;
const FONTS = 'system-ui, "Segoe UI", Arial, sans-serif';
const CLOTH = { luff: '#fbfdfd', leech: '#f5f8f7' };
/**
 * Each seam sits `rise` lower at the luff than at the leech: the one for 24 runs from y = 64 at
 * the luff to y = 24.
 */
const SEAM = { from: -40, to: 536, step: 64, rise: 40 };
const PATCH = 70;
const NATION = { x: 262, y: 160, px: 50 };
const NUMBER = { x: 262, y: 240, px: 98, leastPx: 40, widest: 400 };

/** The square canvas lies on cloth that is taller than wide, so what is drawn is squashed by this. */
const SY = printSquash();

interface SailPrint {
  number: string;
  /** CSS colour of the class insignia. */
  accent: string;
  nation: string;
  /** The canvas's edge, px. */
  size: number;
}

export function sailTexture(print: SailPrint): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = print.size;
  canvas.height = print.size;
  const pen = canvas.getContext('2d')!;
  pen.scale(print.size / PLAN, print.size / PLAN);
  drawCloth(pen);
  drawWindow(pen);
  drawInsignia(pen, print.accent);
  drawText(pen, print);
  drawTelltales(pen);
  const texture = new CanvasTexture(canvas);
  // Canvas colours are sRGB; untagged, they would be taken for linear values and look too pale.
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = ANISOTROPY;
  return texture;
}

function drawCloth(pen: CanvasRenderingContext2D): void {
  const ground = pen.createLinearGradient(0, 0, PLAN, 0);
  ground.addColorStop(0, CLOTH.luff);
  ground.addColorStop(1, CLOTH.leech);
  pen.fillStyle = ground;
  pen.fillRect(0, 0, PLAN, PLAN);

  drawSeams(pen, 0, 0.1, 2.2);
  drawSeams(pen, 6, 0.05, 1);

  pen.fillStyle = ink(0.06);
  for (const [x, y] of [
    [0, 0],
    [PLAN, 0],
    [PLAN, PLAN],
    [0, PLAN],
  ] as const) {
    pen.beginPath();
    pen.moveTo(x, y);
    // Both legs point into the plan: corner (512, 0) gives the triangle (512, 0), (442, 0), (512,
    // 70).
    pen.lineTo(x ? x - PATCH : PATCH, y);
    pen.lineTo(x, y ? y - PATCH : PATCH);
    pen.fill();
  }

  pen.fillStyle = ink(0.12);
  pen.fillRect(0, 0, 7, PLAN);
}

function drawSeams(pen: CanvasRenderingContext2D, lower: number, opacity: number, width: number): void {
  pen.strokeStyle = ink(opacity);
  pen.lineWidth = width;
  for (let y = SEAM.from; y <= SEAM.to; y += SEAM.step)
    drawLine(pen, 0, y + SEAM.rise + lower, PLAN, y + lower);
}

function drawWindow(pen: CanvasRenderingContext2D): void {
  // 395 is the rectangle's mid-height, 360 + 35, so the window stays centred there.
  squashed(pen, 395, () => {
    pen.fillStyle = 'rgba(70, 120, 140, 0.55)';
    pen.fillRect(70, 360, 110, 70);
    pen.strokeStyle = ink(0.25);
    pen.lineWidth = 3;
    pen.strokeRect(70, 360, 110, 70);
  });
}

function drawInsignia(pen: CanvasRenderingContext2D, accent: string): void {
  squashed(pen, 70, () => {
    pen.translate(330, 70);
    pen.rotate(-0.25);
    fillEllipse(pen, accent, 0, 0, 40, 26);
    fillEllipse(pen, CLOTH.luff, 4, 2, 22, 12);
    pen.fillStyle = '#19B8C4';
    pen.beginPath();
    pen.moveTo(-24, 6);
    pen.quadraticCurveTo(0, -8, 26, 6);
    pen.lineTo(26, 12);
    pen.quadraticCurveTo(0, 0, -24, 12);
    pen.fill();
  });
}

function drawText(pen: CanvasRenderingContext2D, { nation, number }: SailPrint): void {
  pen.fillStyle = ink(1);
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  if (nation) {
    pen.font = `800 ${NATION.px}px ${FONTS}`;
    squashed(pen, NATION.y, () => pen.fillText(nation, NATION.x, NATION.y));
  }
  if (number) {
    pen.font = `900 ${NUMBER.px}px ${FONTS}`;
    // A number 500 wide at full size is set at floor(98 × 400 / 500) = 78 px. The size stops at 40
    // px, so very long numbers still run wider than 400. The squash changes heights only, so the
    // measured width holds.
    const { width } = pen.measureText(number);
    if (width > NUMBER.widest) {
      const px = Math.max(NUMBER.leastPx, Math.floor((NUMBER.px * NUMBER.widest) / width));
      pen.font = `900 ${px}px ${FONTS}`;
    }
    squashed(pen, NUMBER.y, () => pen.fillText(number, NUMBER.x, NUMBER.y));
  }
}

function drawTelltales(pen: CanvasRenderingContext2D): void {
  pen.lineWidth = 3;
  pen.strokeStyle = '#FF5B2E';
  drawLine(pen, 60, 250, 96, 256);
  pen.strokeStyle = '#0A6C8F';
  drawLine(pen, 60, 290, 94, 298);
}

/** Draws with heights about the line y = `middle` squashed. */
function squashed(pen: CanvasRenderingContext2D, middle: number, draw: () => void): void {
  pen.save();
  // The last transform acts on a point first, so y becomes middle + SY × (y − middle): with SY 0.5
  // and middle 395, 360 lands on 377.5.
  pen.translate(0, middle);
  pen.scale(1, SY);
  pen.translate(0, -middle);
  draw();
  pen.restore();
}

function drawLine(pen: CanvasRenderingContext2D, x0: number, y0: number, x1: number, y1: number): void {
  pen.beginPath();
  pen.moveTo(x0, y0);
  pen.lineTo(x1, y1);
  pen.stroke();
}

function fillEllipse(
  pen: CanvasRenderingContext2D,
  color: string,
  x: number,
  y: number,
  radiusX: number,
  radiusY: number,
): void {
  pen.fillStyle = color;
  pen.beginPath();
  pen.ellipse(x, y, radiusX, radiusY, 0, 0, 2 * Math.PI);
  pen.fill();
}

function ink(opacity: number): string {
  // Red is not masked, so INK must fit in 24 bits; 0x123456 would give 18, 52, 86.
  return `rgba(${INK >> 16}, ${(INK >> 8) & 255}, ${INK & 255}, ${opacity})`;
}

/**
 * Compares the width at half height with the full height extrapolated from the middle fifth. A
 * sail 1 wide and 2 tall gives 0.5; the cap at 1 keeps a wide one from being stretched.
 */
function printSquash(): number {
  const across = distance(sailYZ(0, 0.5), sailYZ(1, 0.5));
  const up = distance(sailYZ(0.5, 0.4), sailYZ(0.5, 0.6)) / 0.2;
  return Math.min(1, across / up);
}
