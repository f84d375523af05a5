/*
 * Drives a WindSheet through its public methods with a faked page, clock and save call, and checks
 * what is sent and what the person reads. setUp builds and opens the sheet, type puts values in
 * the form, and act then runs the same path as a pressed button. The fake form does not parse its
 * innerHTML, so the inputs stay as typed after a redraw, and a test can save them again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { makeUnits } from '#base/units';
import { choiceBox } from '../chrome/popups';
import { WindSheet } from './windsheet';

// Without an answer set by a test this gives undefined, which the sheet takes as a cancelled
// question, so nothing is sent.
vi.mock('../chrome/popups', () => ({ choiceBox: vi.fn() }));

const START = Date.UTC(2025, 6, 5, 9);
const MINUTE = 60_000;

class FakeElement extends EventTarget {
  textContent = '';
  innerHTML = '';
  hidden = false;
  children: FakeElement[] = [];
  elements: FakeElement[] = [];
  inputs: { name: string; value: string; defaultValue?: string }[] = [];
  append(...children: FakeElement[]): void {
    this.children.push(...children);
  }
  setAttribute(): void {}
  scrollIntoView(): void {}
  querySelectorAll = () => this.inputs;
}

beforeEach(() => {
  // Must be in place before a WindSheet is made: its field initialisers already call
  // createElement.
  vi.stubGlobal('document', { createElement: () => new FakeElement() });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.resetAllMocks();
});

/**
 * Ten minutes into the session no scope question comes up; a test that wants one passes more than
 * 15. Undo and save share one mock, so a single check covers both.
 */
function setUp({ minutes = 10, status = 200, can = true } = {}) {
  const body = new FakeElement();
  const save = vi.fn().mockResolvedValue({ ok: status === 200, status });
  const sheet = new WindSheet({
    body: body as unknown as HTMLElement,
    api: { json: () => Promise.reject(new Error('404')) },
    weather: { windAt: () => null, windState: () => 'none', currentAt: () => null, manual: [] },
    units: () => makeUnits('kn'),
    clock: { t: START + minutes * MINUTE, playing: false, speed: 1, userPaused: false, wait: false },
    session: { start: START },
    edit: { can: () => can, save, undo: save, canUndo: () => false },
  });
  // In the order the constructor appends them: the info, which is skipped here, then the form and
  // the status line.
  const [, form, said] = body.children as [FakeElement, FakeElement, FakeElement];
  sheet.setOpen(true);
  const type = (fields: Record<string, string>) => {
    // With no defaultValue, a field differs from its default and so counts as changed by hand.
    form.inputs = Object.entries(fields).map(([name, value]) => ({ name, value }));
    // A marker: it is still there only if the sheet has not drawn the form again.
    form.innerHTML = 'typed';
  };
  return { sheet, save, form, said: () => said.textContent, type };
}

test('what is typed is sent for the whole session, in m/s and whole turns', async () => {
  const { sheet, save, said, type, form } = setUp();
  type({ windDir: '400', windSpeed: '4,5' });
  await sheet.act('save');
  // 400 degrees less one turn is 40, and 4,5 knots, with a decimal comma, times 0.5144 is 2.32
  // m/s.
  expect(save.mock.calls).toEqual([[{ from_ms: null, twd: 40, mps: 2.32 }]]);
  expect([said(), form.innerHTML === 'typed']).toEqual(['Saved.', false]);
});

test('whoever saves a current leaves the stations’ wind to the stations', async () => {
  const { sheet, save, type, form } = setUp();
  type({ windDir: '230', windSpeed: '9.0', curDir: '90', curSpeed: '1' });
  // Makes the two wind fields look untouched, so only the current counts as changed and the first
  // save leaves the wind out.
  for (const input of form.inputs.slice(0, 2)) input.defaultValue = input.value;
  await sheet.act('save');
  // One changed wind field brings both along: 230 degrees goes out with 8 knots, 4.12 m/s.
  form.inputs[1]!.value = '8';
  await sheet.act('save');
  const current = { from_ms: null, cur_dir: 90, cur_mps: 0.51 };
  expect(save.mock.calls.flat()).toEqual([current, { ...current, twd: 230, mps: 4.12 }]);
});

test('the wind on show is saved as it stands, but not by a second tap after a current', async () => {
  const { sheet, save, type, form } = setUp();
  const show = (fields: Record<string, string>) => {
    type(fields);
    for (const input of form.inputs) input.defaultValue = input.value;
  };
  show({ windDir: '230', windSpeed: '9.0', curDir: '', curSpeed: '' });
  form.inputs[2]!.value = '90';
  await sheet.act('save');
  // Nothing differs from its default now, and the last save was under a second ago, so the wind is
  // again left out.
  show({ windDir: '230', windSpeed: '9.0', curDir: '90', curSpeed: '' });
  await sheet.act('save');
  // Five seconds on is past the one-second limit for a second tap, so the same untouched form now
  // sends its wind too.
  const later = performance.now() + 5000;
  vi.spyOn(performance, 'now').mockReturnValue(later);
  await sheet.act('save');
  const current = { from_ms: null, cur_dir: 90 };
  expect(save.mock.calls.flat()).toEqual([current, current, { ...current, twd: 230, mps: 4.63 }]);
});

test('later in the session the editor says from when on it holds', async () => {
  const { sheet, save, type } = setUp({ minutes: 20 });
  type({ windDir: '90' });
  // The null stands for a cancelled question: three saves are asked for, but only two reach the
  // mock.
  for (const answer of ['from', 'all', null]) {
    vi.mocked(choiceBox).mockResolvedValueOnce(answer);
    await sheet.act('save');
  }
  vi.mocked(choiceBox).mockResolvedValueOnce('from');
  await sheet.act('clear');
  const from = START + 20 * MINUTE;
  expect(save.mock.calls.flat()).toEqual([
    { from_ms: from, twd: 90 },
    { from_ms: null, twd: 90 },
    { clear: ['wind', 'current'], from_ms: from },
  ]);
});

test('what cannot be sent or was not saved stays in its fields', async () => {
  const { sheet, save, said, type, form } = setUp({ status: 403 });
  type({ windDir: 'north' });
  await sheet.act('save');
  expect([said(), save.mock.calls]).toEqual(['The direction must be a number of degrees.', []]);
  type({ windDir: '90' });
  await sheet.act('save');
  expect(said()).toContain('You may not change this session');
  // A rejected call is turned into status 0, so it reads as a plain failure and not as the 403
  // before it.
  save.mockRejectedValue(new Error('offline'));
  await sheet.act('save');
  expect([said(), form.innerHTML]).toEqual(['Not saved. Try again.', 'typed']);
});

test('only an editor gets the form', async () => {
  const { sheet, save, form } = setUp({ can: false });
  expect([form.hidden, form.innerHTML]).toEqual([true, '']);
  await sheet.act('undo');
  expect(save).not.toHaveBeenCalled();
});
