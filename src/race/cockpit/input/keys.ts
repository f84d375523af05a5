/** What stays in force while its key is down. */
export type Hold =
  'steerLeft' | 'steerRight' | 'sheetIn' | 'sheetOut' | 'hikeOut' | 'hikeIn' | 'bail' | 'right';

/** What happens once at the press of a key. */
export type Action =
  | 'pause'
  | 'enter'
  | 'cam'
  | 'spin'
  | 'push'
  | 'sound'
  | 'guide'
  | 'assist'
  | 'pump'
  | 'flatten'
  | 'bailTap'
  | 'rightTap'
  | 'board'
  | 'reef'
  | 'depDown'
  | 'depUp'
  | 'hail1'
  | 'hail2'
  | 'hail3'
  | 'lookLock'
  | 'phone';

interface Key {
  hold?: Hold;
  action?: Action;
  /** Works in the menus, too. */
  always?: boolean;
}

/** By the place on the keyboard, whatever letter is printed there. */
export const KEYS: Readonly<Record<string, Key>> = {
  ArrowLeft: { hold: 'steerLeft' },
  KeyA: { hold: 'steerLeft' },
  ArrowRight: { hold: 'steerRight' },
  KeyD: { hold: 'steerRight' },
  ArrowUp: { hold: 'sheetIn' },
  KeyW: { hold: 'sheetIn' },
  ArrowDown: { hold: 'sheetOut' },
  KeyS: { hold: 'sheetOut' },
  KeyE: { hold: 'hikeOut', action: 'flatten' },
  KeyQ: { hold: 'hikeIn' },
  KeyB: { hold: 'bail', action: 'bailTap' },
  KeyT: { hold: 'right', action: 'rightTap' },
  Escape: { action: 'pause', always: true },
  Enter: { action: 'enter', always: true },
  KeyC: { action: 'cam' },
  Space: { action: 'spin' },
  KeyP: { action: 'push' },
  KeyM: { action: 'sound' },
  KeyF: { action: 'pump' },
  KeyV: { action: 'board' },
  KeyR: { action: 'reef' },
  KeyZ: { action: 'depDown' },
  KeyX: { action: 'depUp' },
  Digit1: { action: 'hail1' },
  Digit2: { action: 'hail2' },
  Digit3: { action: 'hail3' },
  KeyG: { action: 'phone' },
  KeyL: { action: 'lookLock' },
  KeyN: { action: 'guide' },
  KeyY: { action: 'assist' },
};
