import { Fingers, type Viewer } from './input/fingers';
import { type Action, type Hold, KEYS } from './input/keys';
import { crewMoves, direction, keyHelm, keyHike, keySheet, tiltHike } from './input/levels';
import { isPressKey, PressedByKey } from './input/presses';
import { LOOK, sheetAt, sheetFrom, sheetOn, steerFrom, steerOn, type Task } from './input/tasks';
import { hearTilt } from './input/tilt';
import { viewportWidth } from './viewport';

export type { Action } from './input/keys';
export { installTouchGuard } from './input/touchguard';

interface InputElements {
  /** Lies over the whole picture. */
  touch: HTMLElement;
  steerPad: HTMLElement;
  sheetPad: HTMLElement;
  hikeBtn: HTMLElement;
}

/** The player's hold on the boat in one frame. */
interface Controls {
  /** −1…1, positive to starboard. */
  rudder: number;
  /** 0 in … 1 out. */
  sheet: number;
  /** −1 to leeward … 1 fully hiked. */
  hike: number;
}

/** Right of this share of the window a sailor's finger sheets. */
const SHEET_SIDE = 0.55;
const SHEET_AT_START = 0.4;
/** A shorter press of the Hike button is a tap, after which the crew stays out for a while, s: nobody sits in at once with
 *  the boat still pressed. Held longer, it ends with the press. */
const HIKE_TAP = { s: 0.4, staysS: 3 };
const UNKNOWN_WIDTH = 400;
const RIGHT_BUTTON = 2;
const WHEEL = 0.0012;

/** Everything the player steers with: keys, fingers, pads and the phone's tilt, all at once. One for the page's life;
 *  `update` once per frame gives what they amount to. */
export class Input implements Controls, Viewer {
  /** Off, only "enter" and "pause" go through. */
  enabled = false;
  /** The player trims and hikes. */
  sailor = false;
  /** A drag on the water looks around. */
  freeLook = false;
  rudder = 0;
  sheet = SHEET_AT_START;
  hike = 0;
  /** Buttons of the page that do the same as a held key, by its hold: true while pressed. */
  readonly holds: Record<string, boolean> = {};
  onLook: Viewer['onLook'] = null;
  onZoom: Viewer['onZoom'] = null;

  private readonly keys = new Set<Hold>();
  private readonly fingers = new Fingers(this);
  private readonly presses = new PressedByKey();
  private keyRud = 0;
  private keyHike = 0;
  private hikeHeld = false;
  /** How long the Hike button is held, and how long the crew still stays out after a tap, s. */
  private hikeHeldS = 0;
  private hikeStaysS = 0;
  private tiltOn = false;
  /** Degrees; null before the first reading. */
  private tilt: number | null = null;
  private hearsTilt = false;
  private readonly controls: Controls = { rudder: 0, sheet: 0, hike: 0 };

  constructor(
    private readonly elements: InputElements,
    public onAction: (action: Action) => void,
  ) {
    const { touch, steerPad, sheetPad, hikeBtn } = elements;
    for (const element of [touch, steerPad, sheetPad]) this.listen(element);
    touch.addEventListener('wheel', (event) => this.wheel(event), { passive: false });
    this.listenHike(hikeBtn);

    window.addEventListener('keydown', (event) => this.key(event, true));
    window.addEventListener('keyup', (event) => this.key(event, false));
    // A call, another window, another tab: nobody tells what is let go of meanwhile.
    window.addEventListener('blur', () => this.letGo());
    document.addEventListener('visibilitychange', () => this.letGo());
    // On the turned screen, the fingers are elsewhere.
    window.addEventListener('orientationchange', () => this.letGo());
  }

  /** Seconds since the last frame, and the true wind angle at the boat. The same record every time. */
  update(dt: number, twa: number): Controls {
    const { keys, fingers, controls } = this;
    this.keyRud = keyHelm(this.keyRud, direction(keys.has('steerLeft'), keys.has('steerRight')), dt);
    this.rudder = fingers.helm() ?? this.keyRud;
    this.sheet = keySheet(this.sheet, direction(keys.has('sheetIn'), keys.has('sheetOut')), dt);
    this.keyHike = keyHike(this.keyHike, direction(keys.has('hikeIn'), keys.has('hikeOut')), dt);
    if (this.hikeHeld) this.hikeHeldS += dt;
    else this.hikeStaysS = Math.max(0, this.hikeStaysS - dt);
    this.hike = crewMoves(this.hike, this.wantedHike(twa), dt);
    controls.rudder = this.rudder;
    controls.sheet = this.sheet;
    controls.hike = this.hike;
    return controls;
  }

  /** Whether the player bails or climbs the board, by key or button. */
  held(name: 'bail' | 'right'): boolean {
    return this.keys.has(name) || this.holds[name] === true;
  }

  /** Hiking by tilting the phone; false when it cannot be had. To be called from a tap the first time. */
  async enableTilt(on: boolean): Promise<boolean> {
    this.tiltOn = on;
    this.tilt = null;
    if (!on) return true;
    this.hearsTilt ||= await hearTilt((tilt) => {
      this.tilt = tilt;
    });
    if (!this.hearsTilt) this.tiltOn = false;
    return this.hearsTilt;
  }

  key(event: KeyboardEvent, isPressed: boolean): void {
    const key = KEYS[event.code];
    if (!key) return;
    // A release always counts, also in a menu or a text field: else the boat would go on turning.
    if (!isPressed && key.hold) this.keys.delete(key.hold);
    if (!this.enabled) {
      if (isPressed && key.always) this.onAction(key.action!);
      return;
    }
    // Of a key pressed together with these, some systems never tell the release.
    const isShortcut = event.ctrlKey || event.metaKey || event.altKey;
    if (isShortcut || isField(event.target) || this.presses.takes(event)) return;
    // The release, too: it would press the button that was clicked last.
    event.preventDefault();
    if (!isPressed) return;
    if (key.action && !event.repeat) this.onAction(key.action);
    if (key.hold) this.keys.add(key.hold);
  }

  down(event: PointerEvent, where: HTMLElement): void {
    if (!this.enabled) return;
    event.preventDefault();
    // A slider that was moved last would keep the keys.
    if (isField(document.activeElement)) document.activeElement.blur();
    this.fingers.land(event, this.taskOf(event, where), where === this.elements.touch);
    capture(where, event.pointerId);
    this.move(event);
  }

  move(event: PointerEvent): void {
    const finger = this.fingers.move(event);
    if (finger?.task.role === 'sheet') this.sheet = sheetAt(finger.task, finger.y);
  }

  up({ pointerId }: PointerEvent): void {
    this.fingers.lift(pointerId);
  }

  private listen(element: HTMLElement): void {
    // Else the browser takes fingers over for scrolling.
    element.style.touchAction = 'none';
    element.addEventListener('pointerdown', (event) => {
      if (element !== this.elements.touch) event.stopPropagation();
      this.down(event, element);
    });
    element.addEventListener('pointermove', (event) => {
      if (isHovering(event)) this.up(event);
      else this.move(event);
    });
    for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
      element.addEventListener(end, (event) => this.up(event));
    }
    noMenu(element);
  }

  private listenHike(button: HTMLElement): void {
    button.addEventListener('pointerdown', (event) => {
      event.preventDefault();
      this.holdHike(true);
      capture(button, event.pointerId);
    });
    for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
      button.addEventListener(end, () => this.holdHike(false));
    }
    for (const type of ['keydown', 'keyup', 'blur'] as const) {
      button.addEventListener(type, (event) => {
        if (type === 'blur' || isPressKey(event as KeyboardEvent)) this.holdHike(type === 'keydown');
      });
    }
    noMenu(button);
  }

  private wheel(event: WheelEvent): void {
    if (!this.onZoom) return;
    event.preventDefault();
    this.onZoom(Math.exp(WHEEL * event.deltaY));
  }

  private letGo(): void {
    this.keys.clear();
    this.fingers.clear();
    this.holdHike(false);
    this.hikeStaysS = 0;
  }

  private holdHike(isHeld: boolean): void {
    if (isHeld) this.hikeHeldS = 0;
    else if (this.hikeHeld) this.hikeStaysS = this.hikeHeldS < HIKE_TAP.s ? HIKE_TAP.staysS : 0;
    this.hikeHeld = isHeld;
    this.elements.hikeBtn.classList.toggle('on', isHeld);
  }

  private taskOf({ clientX, clientY, shiftKey, button }: PointerEvent, where: HTMLElement): Task {
    const { steerPad, sheetPad } = this.elements;
    if (where === steerPad) return steerOn(steerPad.getBoundingClientRect());
    if (where === sheetPad) return sheetOn(sheetPad.getBoundingClientRect());
    if (shiftKey || button === RIGHT_BUTTON || this.freeLook) return LOOK;
    const width = viewportWidth() || UNKNOWN_WIDTH;
    if (this.sailor && clientX > SHEET_SIDE * width) return sheetFrom(clientY, this.sheet);
    return steerFrom(clientX, width);
  }

  private wantedHike(twa: number): number {
    const byTilt = this.tiltOn && this.tilt !== null ? tiltHike(this.tilt, twa) : -1;
    return this.hikeHeld || this.hikeStaysS > 0 ? 1 : Math.max(this.keyHike, byTilt);
  }
}

function isField(target: EventTarget | null): target is HTMLElement {
  return target instanceof HTMLElement && /^(INPUT|TEXTAREA|SELECT)$/.test(target.tagName);
}

function capture(element: HTMLElement, pointerId: number): void {
  try {
    element.setPointerCapture(pointerId);
  } catch {
    // The pointer is up again already.
  }
}

/** A mouse button or pen that was lifted unseen. */
function isHovering({ pointerType, buttons }: PointerEvent): boolean {
  return buttons === 0 && (pointerType === 'mouse' || pointerType === 'pen');
}

/** A long press would open it, and take the finger away. */
function noMenu(element: HTMLElement): void {
  element.addEventListener('contextmenu', (event) => event.preventDefault());
}
