/*
 * Drives the phone's screen through its public calls on a stub canvas, then checks its fields, the
 * stored settings and the texts it painted. The constructor reads the store, so a test that needs
 * settings puts them there before `makePhone`. Presses go through the targets of the latest
 * picture, so they find only what is on the screen at that moment.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { PhoneHud } from './phone';

const STORE_KEY = 'ventrellorace.phone.v1';
let stored: Map<string, string>;
let written: string[];

beforeEach(() => {
  stored = new Map();
  written = [];
  vi.stubGlobal('Path2D', class {});
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
});

/** A screen whose texts land in `written`. */
function makePhone(): PhoneHud {
  const known: Record<string, unknown> = {
    measureText: (text: string) => ({ width: 60 * text.length }),
    fillText: (text: string) => written.push(text),
  };
  // Any other canvas method becomes a no-op. The `set` trap has to return true, since a refused
  // assignment throws in strict mode.
  const ctx = new Proxy(known, {
    get: (target, name: string) => target[name] ?? (() => {}),
    set: () => true,
  });
  const canvas = { width: 0, height: 0, getContext: () => ctx } as unknown as HTMLCanvasElement;
  const phone = new PhoneHud({ canvas });
  // Targets exist only after a picture, and this one also starts the clock at 0 for the tests of
  // time.
  phone.draw(null, 0);
  return phone;
}

function press(phone: PhoneHud, id: string): boolean {
  // Throws when the picture has no such target. The tap goes to its centre, where a target lying
  // on top would win.
  const { x, y, w, h } = phone.targets.find((target) => target.id === id)!;
  return phone.tap(x + w / 2, y + h / 2);
}

test.each([
  [{}, { keys: ['speed', 'heading', 'heel'], layout: 'stack', unit: null, hz: 10 }],
  [
    { keys: ['vmg', 'wind', 'heel', 'max'], hz: 2 },
    { keys: ['wind', 'heel', 'max'], hz: 10 },
  ],
  [
    { keys: ['vmg', 'tide'], layout: 'wind', unit: 'kn' },
    { keys: ['speed', 'heading', 'heel'], layout: 'wind', unit: null },
  ],
  [null, { layout: 'stack' }],
])('%o stored gives %o', (settings, expected) => {
  stored.set(STORE_KEY, JSON.stringify(settings));
  expect(makePhone()).toMatchObject(expected);
});

// Traced: speed, heading, heel; adding vmg drops speed; the second tap on heel removes it, leaving
// heading and vmg.
test('a fourth number pushes out the oldest, and an empty choice changes nothing', () => {
  const phone = makePhone();
  press(phone, 'edit');
  expect(press(phone, 'chip:vmg')).toBe(true);
  press(phone, 'chip:heel');
  press(phone, 'done');
  expect(phone.keys).toEqual(['heading', 'vmg']);
  expect(JSON.parse(stored.get(STORE_KEY)!).keys).toEqual(['heading', 'vmg']);
  press(phone, 'edit');
  press(phone, 'chip:heading');
  press(phone, 'chip:vmg');
  // Both chips are off by now, so closing the picker must keep the old keys.
  expect(phone.tap(0.5, 0.01)).toBe(true);
  expect(phone).toMatchObject({ keys: ['heading', 'vmg'], edit: null });
});

test('a tap fills the screen with one number, another brings the rest back', () => {
  const phone = makePhone();
  press(phone, 'zoom:heading');
  expect(phone.zoom).toBe('heading');
  phone.tap(0.9, 0.9);
  expect(phone.zoom).toBeNull();
});

test('Exit calls `onExit`, which may remove itself', () => {
  const phone = makePhone();
  expect(press(phone, 'exit')).toBe(false);
  phone.onExit = () => {
    phone.onExit = null;
  };
  expect(press(phone, 'exit')).toBe(true);
});

test('the side keys turn the pages and the units, from the game’s own on', () => {
  const phone = makePhone();
  press(phone, 'edit');
  phone.volumeUp();
  expect(phone).toMatchObject({ layout: 'speed', edit: null });
  // The demo's unit `kn` is not in the list of units, so counting starts from knots and four
  // presses come full circle.
  for (const unit of ['kmh', 'mph', 'ms', 'knots']) {
    phone.volumeDown();
    expect(phone.unit).toBe(unit);
  }
});

test('a picture is due five times a second, and paints only what has changed', () => {
  const phone = makePhone();
  // The stored default of 10 Hz is capped at 5, which makes 1000 / 5 = 200 ms.
  expect([phone.due(199), phone.due(200)]).toEqual([false, true]);
  const { version } = phone;
  written = [];
  phone.draw(null, 200);
  expect({ version: phone.version, written }).toEqual({ version, written: [] });
  phone.set({ ...phone.data, heelDeg: -20 });
  phone.draw(null, 400);
  expect(phone.version).toBe(version + 1);
  // Heel is written without its sign; the unchanged heading, 312, must not be painted again.
  expect(written).toContain('20');
  expect(written).not.toContain('312');
});

test('time out of sight counts for two seconds at most, and a race starts the count anew', () => {
  const phone = makePhone();
  phone.keys = ['time'];
  phone.draw(null, 5000);
  phone.draw(null, 10_000);
  // Both gaps of five seconds are cut to two, and 2 + 2 = 4.
  expect(written).toContain('0:04');
  phone.reset();
  // After a reset the first picture only sets the starting time and adds nothing.
  phone.draw(null, 15_000);
  expect(written.at(-1)).toBe('0:00');
});

test('the countdown shows each second until it is over', () => {
  const phone = makePhone();
  const read = (msToGun: number) => {
    // Emptied for each reading, so that an earlier countdown cannot be taken for the new one.
    written = [];
    phone.draw({ ...phone.data, race: { kind: 'countdown', msToGun } }, 0);
    // The phone's own clock stands above it.
    return written.filter((text) => /^\d+:\d\d$/.test(text)).at(-1);
  };
  expect([60_001, 60_000, 200, 0].map(read)).toEqual(['1:01', '1:00', '0:01', '0:00']);
});
