import { CanvasTexture, SRGBColorSpace } from 'three';

const SIZE = { width: 256, height: 512 };
/** Shares of the height, from the head: where panels run out from the head, across, and out from the clews. */
const CROSS_CUT = { from: 0.36, to: 0.7 };
const ROWS = 4;
const GORES = 6;
const SHADES = ['#ffffff', '#e6e6e6'];
const SEAM = 'rgba(0, 0, 0, 0.4)';

/** How a spinnaker is sewn together, in shades of its colour. */
export function panelPrint(): CanvasTexture {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, SIZE);
  const pen = canvas.getContext('2d')!;
  const { width, height } = SIZE;
  const [upper, lower] = [CROSS_CUT.from * height, CROSS_CUT.to * height];
  pen.strokeStyle = SEAM;
  pen.lineWidth = 2.5;
  const panel = (n: number, ...corners: [x: number, y: number][]) => {
    pen.beginPath();
    for (const corner of corners) pen.lineTo(...corner);
    pen.closePath();
    pen.fillStyle = SHADES[n % 2]!;
    pen.fill();
    pen.stroke();
  };
  // Rows near the head are as wide as any here, and narrow on the cloth.
  for (let i = 0; i < GORES; i++) {
    const [left, right] = [(i / GORES) * width, ((i + 1) / GORES) * width];
    panel(i, [left, 0], [right, 0], [right, upper], [left, upper]);
  }
  for (let i = 0; i < ROWS; i++) {
    const row = (n: number) => upper + ((lower - upper) * n) / ROWS;
    panel(i + 1, [0, row(i)], [width, row(i)], [width, row(i + 1)], [0, row(i + 1)]);
  }
  for (const clew of [0, width]) {
    const middle = width / 2;
    for (let i = 0; i < GORES / 2; i++) {
      const along = (n: number) => clew + ((middle - clew) * n) / (GORES / 2);
      panel(i, [clew, height], [along(i), lower], [along(i + 1), lower]);
    }
    panel(1, [clew, height], [middle, lower], [middle, height]);
  }
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 4;
  return texture;
}
