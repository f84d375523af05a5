import type { Page } from 'playwright-core';

/** From a low phone on its side to a desktop, and the sizes at which most phones show a page. */
export const SIZES = [
  [320, 568],
  [360, 640],
  [360, 800],
  [390, 664],
  [390, 844],
  [412, 732],
  [568, 320],
  [844, 390],
  [768, 1024],
  [1280, 720],
] as const;

/** What a person would see move, blink or stick out on a page on which nothing happens: one line for each. It looks at
 *  what is marked with `data-covers` and at the buttons there; those that match `beside` may stand next to their panel.
 *  Whoever calls this has stopped time. */
export function unrest(page: Page, beside = 'none'): Promise<string[]> {
  return page.evaluate(watch, beside);
}

/** Runs in the page: it may use nothing from outside. */
async function watch(beside: string): Promise<string[]> {
  const FRAMES = 30;
  /** After a change, the page has so many frames to find its places. */
  const SETTLING = 4;
  /** px */
  const SLACK = 2;
  const frame = () => new Promise(requestAnimationFrame);
  /** After the frame's layout: what it showed, whatever the next one begins with. */
  const shown = () => new Promise((resolve) => setTimeout(resolve));
  const nameOf = (element: Element) =>
    `#${element.id || `${element.closest('[id]')?.id} .${element.className}`} ${element.ariaLabel ?? ''}`.trim();

  for (let i = 0; i < SETTLING; i++) await frame();
  const glides = document.getAnimations().filter((one) => one instanceof CSSTransition);
  await Promise.allSettled(glides.map(({ finished }) => finished));
  await frame();

  const found = new Set<string>();
  const covers = () => document.querySelectorAll<HTMLElement>('[data-covers]');
  const placeOf = (cover: HTMLElement) => {
    const { left, top, width, height } = cover.getBoundingClientRect();
    if (!width || !height || !cover.checkVisibility({ visibilityProperty: true })) return 'hidden';
    return [left, top, width, height].map(Math.round).join(' ');
  };
  const places = new Map<HTMLElement, string>();
  for (let i = 0; i < FRAMES; i++) {
    await frame();
    await shown();
    for (const cover of covers()) {
      const place = placeOf(cover);
      const before = places.get(cover) ?? place;
      if (place !== before)
        found.add(`${nameOf(cover)} moves between ${[before, place].sort().join(' and ')}`);
      places.set(cover, place);
    }
  }

  for (const cover of covers()) {
    const box = cover.getBoundingClientRect();
    for (const button of [cover, ...cover.querySelectorAll<HTMLElement>('button, a[href], input, select')]) {
      const { left, top, right, bottom, width, height } = button.getBoundingClientRect();
      if (!width || !height || !button.checkVisibility({ visibilityProperty: true })) continue;
      const limits = button.matches(beside) ? new DOMRect(0, 0, innerWidth, innerHeight) : box;
      const isIn =
        left >= Math.max(0, limits.left) - SLACK &&
        top >= Math.max(0, limits.top) - SLACK &&
        right <= Math.min(innerWidth, limits.right) + SLACK &&
        bottom <= Math.min(innerHeight, limits.bottom) + SLACK;
      // The rest of a list can be scrolled to.
      let list: Element | null = isIn ? null : button;
      while (list && list !== cover.parentElement && !/auto|scroll/.test(getComputedStyle(list).overflow))
        list = list.parentElement;
      if (!isIn && (!list || list === cover.parentElement))
        found.add(`${nameOf(button)} sticks out (${[left, top, right, bottom].map(Math.round).join(' ')})`);
    }
  }
  return [...found];
}
