interface Picture {
  /** In a square of 24 by 24. */
  path: string;
  isLine?: boolean;
}

/** The picture letters of the screen's texts, drawn: not every device has them, and in the text's own colour they are
 *  read more easily. */
const PICTURES: Readonly<Record<string, Picture>> = {
  '🏁': {
    path: 'M3 2h2v20H3zM5 3h4v4H5zM13 3h4v4h-4zM9 7h4v4H9zM17 7h4v4h-4zM5 11h4v4H5zM13 11h4v4h-4zM5 3h16v.8H5zM20.2 3h.8v12h-.8zM5 14.2h16v.8H5z',
  },
  '📣': { path: 'M2 9v6h4l1.5 6h3L9 15l9 4V5L9 9zM20 8.5a4.5 4.5 0 0 1 0 7z' },
  '📡': {
    path: 'M12 12v10M8.5 8.5a5 5 0 0 0 0 7M15.5 8.5a5 5 0 0 1 0 7M5 5a10 10 0 0 0 0 14M19 5a10 10 0 0 1 0 14',
    isLine: true,
  },
  '🧭': { path: 'M12 3a9 9 0 1 0 0 18a9 9 0 1 0 0-18zM15.5 8.5l-2.3 4.7-4.7 2.3 2.3-4.7z', isLine: true },
  '🌬': {
    path: 'M3 8.5h11a2.7 2.7 0 1 0-2.7-2.7M3 12.5h15a2.7 2.7 0 1 1-2.7 2.7M3 16.5h7a2.4 2.4 0 1 1-2.4 2.4',
    isLine: true,
  },
};
const SIDE = 24;

/** A text that begins with a picture letter, taken apart. */
export function splitPicture(text: string): [picture: string, rest: string] {
  const [letter = '', variant = ''] = text;
  if (!Object.hasOwn(PICTURES, letter)) return ['', text];
  return [letter, text.slice(letter.length + (variant === '\uFE0F' ? 1 : 0)).trimStart()];
}

/** Draws a letter of `splitPicture` with its top left corner at a point. */
export function drawPicture(
  ctx: CanvasRenderingContext2D,
  letter: string,
  x: number,
  y: number,
  size: number,
  color: string,
): void {
  const { path, isLine } = PICTURES[letter]!;
  const outline = new Path2D(path);
  ctx.save();
  ctx.translate(x, y);
  ctx.scale(size / SIDE, size / SIDE);
  ctx.fillStyle = ctx.strokeStyle = color;
  ctx.lineWidth = 2;
  ctx.lineCap = 'round';
  if (isLine) ctx.stroke(outline);
  else ctx.fill(outline);
  ctx.restore();
}
