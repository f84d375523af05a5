/*
 * Checks when the control unfolds and folds and how its needle turns, with fake elements and a
 * fake clock in place of a browser. Each test builds a control through `setUp`, acts on it with
 * real events sent to the fakes, and moves the time on by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NavControl } from './navcontrol';

class FakeElement extends EventTarget {
  hidden = false;
  isHovered = false;
  className = '';
  children: FakeElement[] = [];
  needle: { turns: string[] } | null = null;
  append(...children: FakeElement[]): void {
    this.children.push(...children);
  }
  setAttribute(): void {}
  /**
   * Any selector but `g` finds nothing, `:focus-visible` included, so keyboard focus never keeps
   * the control open here.
   */
  querySelector(name: string) {
    if (name !== 'g') return null;
    const turns: string[] = [];
    this.needle = { turns };
    return { setAttribute: (_name: string, turn: string) => turns.push(turn) };
  }
  matches = () => this.isHovered;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { createElement: () => new FakeElement() });
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function setUp(pinned = false) {
  const el = new FakeElement();
  const done: string[] = [];
  const control = new NavControl({
    el: el as unknown as HTMLElement,
    zoom: (direction) => done.push(`zoom ${direction}`),
    north: () => done.push('north'),
    pinned,
  });
  // Relies on the constructor appending the group before the compass, and the buttons in the order
  // closer, farther, north.
  const [group, compass] = el.children as [FakeElement, FakeElement];
  const click = (button: FakeElement) => button.dispatchEvent(new Event('click'));
  return {
    control,
    done,
    isOpen: () => !group.hidden,
    tapCompass: () => click(compass),
    use: (button: number) => click(group.children[button]!),
    hover(on: boolean) {
      el.isHovered = on;
      const event = new Event(on ? 'pointerenter' : 'pointerleave');
      el.dispatchEvent(Object.assign(event, { pointerType: 'mouse' }));
    },
    turns: compass.needle!.turns,
  };
}

test('a tap opens it; it folds when it is no longer used', () => {
  const { isOpen, tapCompass, use, done } = setUp();
  expect(isOpen()).toBe(false);
  tapCompass();
  for (const button of [0, 1, 2]) {
    // Less than the 3500 ms until it folds, but 9000 ms over three rounds: it stays open only
    // because each use starts the time again.
    vi.advanceTimersByTime(3000);
    use(button);
  }
  expect(done).toEqual(['zoom 1', 'zoom -1', 'north']);
  vi.advanceTimersByTime(3499);
  expect(isOpen()).toBe(true);
  vi.advanceTimersByTime(1);
  expect(isOpen()).toBe(false);
});

test('a mouse opens it by coming near and keeps it open by staying', () => {
  const { isOpen, tapCompass, hover } = setUp();
  hover(true);
  vi.advanceTimersByTime(1000);
  // 1000 ms after the mouse opened it, under the limit of 1500, so the tap doesn't close it.
  tapCompass();
  expect(isOpen()).toBe(true);
  vi.advanceTimersByTime(10_000);
  expect(isOpen()).toBe(true);
  hover(false);
  vi.advanceTimersByTime(3500);
  expect(isOpen()).toBe(false);
  hover(true);
  // Exactly 1500 ms is no longer under the limit, so this tap closes it.
  vi.advanceTimersByTime(1500);
  tapCompass();
  expect(isOpen()).toBe(false);
});

test('pinned, it is always open', () => {
  const { isOpen, tapCompass } = setUp(true);
  tapCompass();
  vi.advanceTimersByTime(10_000);
  expect(isOpen()).toBe(true);
});

test('the needle turns by whole degrees against the view', () => {
  const { control, turns } = setUp();
  // 10.2 and 10.4 both round to 10, so the second writes nothing.
  for (const bearing of [10.2, 10.4, 90]) control.setBearing(bearing);
  expect(turns).toEqual(['rotate(-10)', 'rotate(-90)']);
});
