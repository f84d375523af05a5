import './labels/labels.css';

import { type Camera, Vector3 } from 'three';
import { endAt } from '#base/refill';
import type { RosterEntry } from '#session/types';
import { HALF_HEIGHT, keepWithin, labelOpacityAt, layoutLabels, setSpot, spotAt } from './labels/layout';
import type { FleetBoat, LabelSpot, ScreenBox } from './types';

const ABOVE_MAST = 0.5;
/** Labels are placed up to this far out, where the picture's edge is 1. */
const EDGE = 1.2;
/** Fainter labels are not shown, or not to be tapped. */
const LEAST_OPACITY = { shown: 0.02, tapped: 0.25 };
const OPACITY_STEPS = 20;
const STEPS_PER_PX = 10;

const scratchAnchor = new Vector3();
const scratchEye = new Vector3();
const scratchSize = { width: 0, height: 0 };

/** The boats' names over the 3D picture, never one on top of another. */
export class Labels {
  isOn = true;
  /** The labels shown by the last layout that can be tapped. */
  readonly hits: LabelSpot[] = [];
  /** What covers the picture, px of the picture. */
  boxes: readonly ScreenBox[] = [];
  private readonly spots: LabelSpot[] = [];
  private readonly placed: LabelSpot[] = [];
  private readonly all: FleetBoat[] = [];
  private count = 0;
  private readonly collect = (b: FleetBoat) => {
    this.all[this.count++] = b;
  };

  /** Lays out all labels for a picture of w × h CSS px just drawn through `camera`. */
  update(
    boats: ReadonlyMap<string, FleetBoat>,
    camera: Camera,
    w: number,
    h: number,
    { seatId, myId }: { seatId: string | null; myId: string | null },
  ): void {
    const { all, spots, placed, hits } = this;
    this.count = 0;
    boats.forEach(this.collect);
    endAt(all, this.count);
    scratchEye.setFromMatrixPosition(camera.matrixWorld);
    let wanted = 0;
    // Loops by number, here and in the layout: the others leave a small object behind for every boat.
    for (let i = 0; i < all.length; i++) {
      const b = all[i]!;
      const { id } = b.info;
      b.spot.opacity = 0;
      if (this.isOn && b.visible && id !== seatId && aim(b, camera, w, h, id === myId)) {
        spots[wanted++] = b.spot;
      }
    }
    endAt(spots, wanted);
    scratchSize.width = w;
    scratchSize.height = h;
    layoutLabels(spots, this.boxes, scratchSize, myId, placed);

    for (let i = 0; i < all.length; i++) {
      const b = all[i]!;
      const { spot } = b;
      if (!placed.includes(spot)) spot.opacity = 0;
      else put(b);
      show(b, b.info.id === myId);
    }
    let tappable = 0;
    for (let i = 0; i < placed.length; i++) {
      if (placed[i]!.opacity > LEAST_OPACITY.tapped) hits[tappable++] = placed[i]!;
    }
    endAt(hits, tappable);
  }

  at(x: number, y: number): string | null {
    return spotAt(this.hits, x, y)?.id ?? null;
  }

  turn(on: boolean, boats: ReadonlyMap<string, FleetBoat>): void {
    this.isOn = on;
    if (on) return;
    this.hits.length = 0;
    for (const b of boats.values()) hideLabel(b);
  }
}

/** A colour dot, the name and an empty suffix; others may add to it after these. */
export function makeLabel(info: RosterEntry): HTMLElement {
  const label = document.createElement('div');
  label.className = 'lbl';
  const dot = document.createElement('i');
  dot.style.background = info.color;
  const name = document.createElement('b');
  name.textContent = info.name;
  const suffix = document.createElement('span');
  suffix.className = 'sp';
  suffix.hidden = true;
  label.append(dot, name, suffix);
  return label;
}

export function nameLabel(b: FleetBoat): void {
  b.label.children[1]!.textContent = b.info.name;
}

export function suffixLabel(b: FleetBoat, text: string | null | undefined, stale: boolean): void {
  const sfx = text || '';
  const sfxStale = sfx !== '' && stale;
  if (sfx === b.sfx && sfxStale === b.sfxStale) return;
  b.sfx = sfx;
  b.sfxStale = sfxStale;
  const suffix = b.label.children[2] as HTMLElement;
  suffix.textContent = sfx;
  suffix.hidden = !sfx;
  suffix.classList.toggle('stale', sfxStale);
}

export function hideLabel(b: FleetBoat): void {
  b.labelOpacity = 0;
  b.label.style.opacity = '0';
  b.label.style.display = 'none';
}

/** Puts a boat's spot above its mast as the camera sees it; false when nothing of it would show. */
function aim(b: FleetBoat, camera: Camera, w: number, h: number, isMine: boolean): boolean {
  scratchAnchor.copy(b.mastTop).y += ABOVE_MAST;
  b.att.localToWorld(scratchAnchor);
  const distance = scratchAnchor.distanceTo(scratchEye);
  const { x, y, z } = scratchAnchor.project(camera);
  if (!(z < 1) || Math.abs(x) > EDGE || Math.abs(y) > EDGE) return false;
  const { spot } = b;
  spot.opacity = labelOpacityAt(distance, isMine);
  spot.key = isMine ? -1 : distance;
  setSpot(spot, ((x + 1) / 2) * w, ((1 - y) / 2) * h, b.info.name, b.sfx + (b.gapText ?? ''));
  return spot.opacity > LEAST_OPACITY.shown && keepWithin(spot, w);
}

function put({ label, spot, labelFoot }: FleetBoat): void {
  const x = Math.round(STEPS_PER_PX * spot.x) / STEPS_PER_PX;
  const foot = Math.round(STEPS_PER_PX * (spot.y + HALF_HEIGHT)) / STEPS_PER_PX;
  if (x === labelFoot[0] && foot === labelFoot[1]) return;
  labelFoot[0] = x;
  labelFoot[1] = foot;
  label.style.transform = `translate(${x}px, ${foot}px) translate(-50%, -100%)`;
}

/** Writes to the page only what changed. */
function show(b: FleetBoat, isMine: boolean): void {
  const opacity = Math.round(b.spot.opacity * OPACITY_STEPS) / OPACITY_STEPS;
  if (opacity !== b.labelOpacity) {
    b.labelOpacity = opacity;
    b.label.style.opacity = String(opacity);
    b.label.style.display = opacity > LEAST_OPACITY.shown ? '' : 'none';
  }
  if (isMine !== b.labelMe) {
    b.labelMe = isMine;
    b.label.classList.toggle('me', isMine);
  }
}
