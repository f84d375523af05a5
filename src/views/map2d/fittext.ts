const MOST_KEPT = 500;

const fitted = new Map<string, string>();

/** The text, cut off with "…" where it is wider than `max` px in the surface's font. */
export function fitText(g: CanvasRenderingContext2D, text: string, max: number): string {
  const key = `${g.font}|${text}`;
  const known = fitted.get(key);
  if (known !== undefined) return known;
  const answer = g.measureText(text).width <= max ? text : cut(g, text, max);
  if (fitted.size > MOST_KEPT) fitted.clear();
  fitted.set(key, answer);
  return answer;
}

/** The longest beginning that leaves room for the dots. */
function cut(g: CanvasRenderingContext2D, text: string, max: number): string {
  const letters = [...text];
  let fits = 0;
  let tooLong = letters.length;
  while (tooLong - fits > 1) {
    const middle = (fits + tooLong) >> 1;
    if (g.measureText(`${letters.slice(0, middle).join('')}…`).width <= max) fits = middle;
    else tooLong = middle;
  }
  return `${letters.slice(0, fits).join('')}…`;
}
