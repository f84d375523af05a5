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

interface Watched {
  /** What opens the panels, and closes them again afterwards. */
  buttons: readonly string[];
  /** Buttons that may stand next to their panel. */
  beside?: string;
}

/** What a person would see move, blink or stick out on a page on which nothing happens, while some panels are open: one
 *  line for each. It looks at what is marked with `data-covers` and at the buttons there. Whoever calls this has stopped
 *  time. */
export function unrest(page: Page, watched: Watched): Promise<string[]> {
  return page.evaluate(watch, watched);
}

/** Runs in the page: it may use nothing from outside. */
async function watch({ buttons, beside = 'none' }: Watched): Promise<string[]> {
  /** Half a second: what flickers leaves a place and comes back to it 20 to 40 times a second. */
  const FRAMES = 30;
  /** px */
  const SLACK = 2;
  const press = () => {
    for (const button of buttons) document.querySelector<HTMLElement>(button)!.click();
  };
  const frame = () => new Promise(requestAnimationFrame);
  /** After the frame's layout: what it showed, whatever the next one begins with. */
  const shown = () => new Promise((resolve) => setTimeout(resolve));
  const nameOf = (element: Element) =>
    `#${element.id || `${element.closest('[id]')?.id} .${element.className}`} ${element.ariaLabel ?? ''}`.trim();

  press();
  await frame();
  const glides = document.getAnimations().filter((one) => one instanceof CSSTransition);
  await Promise.allSettled(glides.map(({ finished }) => finished));

  const found = new Set<string>();
  const covers = () => document.querySelectorAll<HTMLElement>('[data-covers]');
  const placeOf = (cover: HTMLElement) => {
    const { left, top, width, height } = cover.getBoundingClientRect();
    if (!width || !height || !cover.checkVisibility({ visibilityProperty: true })) return 'hidden';
    return [left, top, width, height].map(Math.round).join(' ');
  };
  /** Of each, one after the other. A single step is no unrest: texts are written only some eleven times a second. */
  const places = new Map<HTMLElement, string[]>();
  for (let i = 0; i < FRAMES; i++) {
    await frame();
    await shown();
    for (const cover of covers()) {
      const place = placeOf(cover);
      const before = places.get(cover) ?? [];
      if (place === before.at(-1)) continue;
      if (before.includes(place)) found.add(`${nameOf(cover)} moves between ${before.sort().join(' and ')}`);
      places.set(cover, [...before, place]);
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
  press();
  return [...found];
}
