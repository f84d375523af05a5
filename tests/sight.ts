import type { Page } from 'playwright-core';

/** The windows of a small phone, another with the browser's bars, one on its side, a tablet and a low desktop. */
export const WINDOWS = [
  { width: 360, height: 640 },
  { width: 390, height: 664 },
  { width: 844, height: 390 },
  { width: 768, height: 1024 },
  { width: 1366, height: 625 },
];

export interface Sight {
  /** What is drawn on, and its names: neither hides the boat. */
  picture: string;
  /** Page px that must be seen, as of one's own boat. */
  boat?: { x: number; y: number }[];
  /** What may lie over buttons, as a sheet does that was just opened. */
  over?: string;
}

/** What a person would stumble over on a page as it is now: buttons outside the window or under something else, texts on
 *  top of one another, one's own boat covered. One line for each. */
export function troubles(page: Page, sight: Sight): Promise<string[]> {
  return page.evaluate(lookFor, sight);
}

/** Runs in the page: it may use nothing from outside. */
function lookFor({ picture, boat = [], over = '' }: Sight): string[] {
  const PRESSED =
    'button, a[href], input, select, textarea, summary, [role="button"], [role="slider"], [tabindex="0"]';
  /** px */
  const SLACK = 2;
  /** Text behind a background of this opacity can't be read, so it may be written over. */
  const SOLID = 0.9;
  const found: string[] = [];
  const isAllowed = (element: Element | null) => !!over && !!element?.closest(over);

  function nameOf(element: Element): string {
    const words = element.getAttribute('aria-label') ?? element.textContent?.trim().replace(/\s+/g, ' ');
    const place = element.id || element.closest('[id]')?.id;
    return `"${words?.slice(0, 40)}" (${place ? `#${place}` : element.tagName.toLowerCase()})`;
  }

  function isShown(element: Element): boolean {
    for (let at: Element | null = element; at; at = at.parentElement) {
      if (Number(getComputedStyle(at).opacity) < 0.05) return false;
    }
    const folded = element.closest('details:not([open])');
    if (folded && !element.closest('summary')) return false;
    return getComputedStyle(element).visibility === 'visible' && !element.closest('[inert]');
  }

  /** What can be seen of a box: a list that scrolls shows a part of what it holds, and others cut it off. */
  function seenPart(
    element: Element,
    { left, top, right, bottom }: DOMRect,
    frames = /auto|scroll|hidden|clip/,
  ): DOMRect | null {
    let box = { left, top, right, bottom };
    for (let at = element.parentElement; at && at !== document.body; at = at.parentElement) {
      const { overflowX, overflowY, position } = getComputedStyle(at);
      if (frames.test(overflowX + overflowY)) {
        const frame = at.getBoundingClientRect();
        box = {
          left: Math.max(box.left, frame.left),
          top: Math.max(box.top, frame.top),
          right: Math.min(box.right, frame.right),
          bottom: Math.min(box.bottom, frame.bottom),
        };
      }
      if (position === 'fixed') break;
    }
    if (box.right - box.left <= SLACK || box.bottom - box.top <= SLACK) return null;
    return new DOMRect(box.left, box.top, box.right - box.left, box.bottom - box.top);
  }

  // Buttons

  for (const element of document.querySelectorAll<HTMLElement>(PRESSED)) {
    const whole = element.getBoundingClientRect();
    if (element.matches(picture) || !whole.width || !whole.height || !isShown(element)) continue;
    const isPart = (part: DOMRect) => part.width < whole.width - SLACK || part.height < whole.height - SLACK;
    const seen = seenPart(element, whole);
    const inList = seenPart(element, whole, /auto|scroll/);
    // Put out of sight, or the rest of it can be scrolled to.
    if (!seen || !inList || isPart(inList)) continue;
    if (isPart(seen)) {
      found.push(`${nameOf(element)} is cut off`);
      continue;
    }
    const { left, top, right, bottom } = whole;
    if (left < -SLACK || top < -SLACK || right > innerWidth + SLACK || bottom > innerHeight + SLACK) {
      found.push(`${nameOf(element)} is outside the window`);
      continue;
    }
    if (getComputedStyle(element).pointerEvents === 'none') continue;
    const label = element.closest('label');
    // The middle, and halfway from there to each side.
    for (const [x, y] of [
      [2, 2],
      [1, 2],
      [3, 2],
      [2, 1],
      [2, 3],
    ] as const) {
      const hit = document.elementFromPoint(left + (x * (right - left)) / 4, top + (y * (bottom - top)) / 4);
      const isHit = hit && (element.contains(hit) || hit.contains(element) || label?.contains(hit));
      if (isHit || isAllowed(hit)) continue;
      found.push(`${nameOf(element)} is under ${hit ? nameOf(hit) : 'nothing'}`);
      break;
    }
  }

  // From here on, what lets touches through is seen, too.
  const style = document.createElement('style');
  style.textContent = '* { pointer-events: auto !important; }';
  document.head.append(style);

  const groundOf = (element: Element) => {
    const [, , , alpha = '1'] = getComputedStyle(element).backgroundColor.match(/[\d.]+/g) ?? [];
    return Number(alpha) * Number(getComputedStyle(element).opacity);
  };

  // Words

  interface Words {
    element: Element;
    box: DOMRect;
  }
  const words: Words[] = [];
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const element = node.parentElement!;
    if (!node.textContent?.trim() || element.matches('script, style, option') || !isShown(element)) continue;
    if (Number.parseFloat(getComputedStyle(element).fontSize) < 1) continue;
    const range = document.createRange();
    range.selectNodeContents(node);
    for (const line of range.getClientRects()) {
      const box = line.width > SLACK && line.height > SLACK && seenPart(element, line);
      if (box) words.push({ element, box });
    }
  }
  const told = new Set<string>();
  words.forEach((one, i) => {
    for (const other of words.slice(i + 1)) {
      if (one.element.contains(other.element) || other.element.contains(one.element)) continue;
      const left = Math.max(one.box.left, other.box.left);
      const right = Math.min(one.box.right, other.box.right);
      const top = Math.max(one.box.top, other.box.top);
      const bottom = Math.min(one.box.bottom, other.box.bottom);
      // Lines stand closer than their letters' boxes are high.
      if (right - left <= SLACK || bottom - top <= 5) continue;
      const stack = document.elementsFromPoint((left + right) / 2, (top + bottom) / 2);
      const [upper, lower] = [one.element, other.element].sort((a, b) => stack.indexOf(a) - stack.indexOf(b));
      if (!stack.includes(upper!) || !stack.includes(lower!)) continue;
      const between = stack.slice(stack.indexOf(upper!), stack.indexOf(lower!));
      if (between.some((element) => !element.contains(lower!) && groundOf(element) >= SOLID)) continue;
      const line = `${nameOf(upper!)} is written over ${nameOf(lower!)}`;
      if (!told.has(line)) found.push(line);
      told.add(line);
    }
  });

  // The boat

  for (const { x, y } of boat) {
    const top = document.elementFromPoint(x, y);
    if (!top) found.push(`the boat is outside the window (${Math.round(x)}, ${Math.round(y)})`);
    else if (!top.closest(picture) && top.matches('body *'))
      found.push(`the boat is under ${nameOf(top)} (${Math.round(x)}, ${Math.round(y)})`);
  }
  style.remove();
  return found;
}
