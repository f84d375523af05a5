import { readStored, removeStored, writeStored } from '#base/storage';
import {
  type Box,
  type Chosen,
  type Corner,
  floatingBox,
  type Place,
  type Room,
  resizeFrom,
} from './floating';

export interface FloaterOptions {
  panel: HTMLElement;
  head: HTMLElement;
  picture: HTMLElement;
  corners: Readonly<Record<Corner, HTMLElement>>;
  /** The picture's height by its width. */
  aspect(): number;
  /** The viewer wants it elsewhere: `apply` is to be called. */
  changed(): void;
}

const KEY = 've3d.vplayer';
/** A narrower head has no room for all its buttons, px. */
const SMALL = 280;

/** Where the player floats over the replay: dragged by its head, sized by two corners, remembered by the browser. */
export class Floater {
  /** Whether the player floats now: beside the map it can't be dragged. */
  isOn = false;
  private readonly chosen: Chosen = readChosen();
  private box: Box = { left: 0, top: 0, width: 0, height: 0 };

  constructor(private readonly options: FloaterOptions) {
    const { head, corners } = options;
    const isOn = () => this.isOn;
    onDrag(head, isOn, () => {
      const { left, top } = this.box;
      return (dx, dy) => this.move({ left: left + dx, top: top + dy });
    });
    for (const corner of ['nw', 'se'] as const) {
      onDrag(corners[corner], isOn, () => {
        const start = this.box;
        return (dx) => this.resize(resizeFrom(start, corner, dx, readRoom()));
      });
    }
    for (const handle of [head, corners.nw, corners.se]) {
      for (const end of ['pointerup', 'pointercancel']) handle.addEventListener(end, () => this.save());
    }
  }

  get isExpanded(): boolean {
    return this.chosen.isExpanded;
  }

  /** Both forms begin at their usual place. */
  toggleExpanded(): void {
    this.forget(!this.chosen.isExpanded);
    this.options.changed();
  }

  /** As if nobody had moved it yet. */
  forget(isExpanded = false): void {
    removeStored(KEY);
    Object.assign(this.chosen, { width: null, place: null, isExpanded } satisfies Chosen);
  }

  apply(): void {
    const { panel, picture, aspect } = this.options;
    this.box = floatingBox(readRoom(), aspect(), this.chosen);
    const { left, top, width, height } = this.box;
    if (this.chosen.place) this.chosen.place = { left, top };
    panel.style.left = `${left}px`;
    panel.style.top = `${top}px`;
    panel.style.width = `${width}px`;
    panel.classList.toggle('small', width < SMALL);
    picture.style.height = `${height}px`;
  }

  private move(place: Place): void {
    this.chosen.place = place;
    this.options.changed();
  }

  private resize({ left, top, width }: Box): void {
    this.chosen.width = width;
    this.chosen.isExpanded = false;
    this.move({ left, top });
  }

  /** A place is remembered only with a width of the viewer's own. */
  private save(): void {
    const { width, place } = this.chosen;
    if (width === null || !this.isOn) return;
    const l = place && Math.round(place.left);
    const t = place && Math.round(place.top);
    writeStored(KEY, JSON.stringify({ w: width, l, t }));
  }
}

/** `begin` answers what follows the pointer, given how far it went. A button in the handle stays a button. */
function onDrag(
  handle: HTMLElement,
  isOn: () => boolean,
  begin: () => (dx: number, dy: number) => void,
): void {
  handle.addEventListener('pointerdown', (event) => {
    if (!isOn() || (event.target as Element).closest('button')) return;
    event.preventDefault();
    const { pointerId, clientX, clientY } = event;
    const drag = begin();
    const move = (to: PointerEvent) => {
      if (to.pointerId === pointerId) drag(to.clientX - clientX, to.clientY - clientY);
    };
    const end = ({ pointerId: ended }: PointerEvent) => {
      if (ended !== pointerId) return;
      handle.removeEventListener('pointermove', move);
      handle.removeEventListener('pointerup', end);
      handle.removeEventListener('pointercancel', end);
    };
    handle.setPointerCapture(pointerId);
    handle.addEventListener('pointermove', move);
    handle.addEventListener('pointerup', end);
    handle.addEventListener('pointercancel', end);
  });
}

function readRoom(): Room {
  const { width, height } = window.visualViewport ?? { width: innerWidth, height: innerHeight };
  return {
    width: Math.round(width),
    height: Math.round(height),
    top: document.getElementById('top')?.getBoundingClientRect().bottom ?? 0,
    bottom: document.getElementById('bottom')?.getBoundingClientRect().top ?? Math.round(height),
  };
}

function readChosen(): Chosen {
  const chosen: Chosen = { width: null, place: null, isExpanded: false };
  try {
    const { w, l, t } = JSON.parse(readStored(KEY) ?? '{}') ?? {};
    if (!(typeof w === 'number' && w > 0)) return chosen;
    chosen.width = w;
    if (Number.isFinite(l) && Number.isFinite(t)) chosen.place = { left: l, top: t };
  } catch {
    // Not what this page writes there.
  }
  return chosen;
}
