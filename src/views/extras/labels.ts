import { type Camera, Vector3 } from 'three';
import type { Fleet } from '#world/fleet/boats';
import { overlap } from '#world/fleet/labels/layout';
import type { ScreenBox } from '#world/fleet/types';
import './labels.css';

/** px; measuring every label would cost a page layout. */
const LETTER = 7;
const PADDING = 12;
const HEIGHT = 18;
/** How far out a label's foot may stand, where the picture's edge is 1. */
const EDGE = 1.05;

const scratchPoint = new Vector3();
const scratchBox: ScreenBox = [0, 0, 0, 0];

interface Label {
  element: HTMLElement;
  text: string;
  kind: string;
  place: string;
  isShown: boolean;
  box: ScreenBox;
}

/** Small texts over the 3D picture. One that would cover a boat's name, a text placed before it or a box of the page
 *  is left out.
 *  Between `begin` and `end` every label wanted is placed anew. */
export class PictureLabels {
  private readonly pool: Label[] = [];
  private used = 0;
  private camera!: Camera;
  private width = 0;
  private height = 0;

  constructor(
    private readonly layer: HTMLElement,
    private readonly fleet: Pick<Fleet, '_obs' | 'hits'>,
  ) {}

  begin(camera: Camera, width: number, height: number): void {
    this.used = 0;
    this.camera = camera;
    this.width = width;
    this.height = height;
  }

  /** Stands a text on a scene point, if there is room. `kind` holds its classes. */
  place(text: string, kind: string, x: number, y: number, z: number): boolean {
    const point = scratchPoint.set(x, y, z).project(this.camera);
    if (!(point.z <= 1) || Math.abs(point.x) > EDGE || Math.abs(point.y) > EDGE) return false;
    const left = ((point.x + 1) / 2) * this.width;
    const foot = ((1 - point.y) / 2) * this.height;
    const half = (LETTER * text.length + PADDING) / 2;
    scratchBox[0] = left - half;
    scratchBox[1] = foot - HEIGHT;
    scratchBox[2] = left + half;
    scratchBox[3] = foot;
    if (!this.isFree(scratchBox)) return false;

    this.pool[this.used] ??= this.makeLabel();
    const label = this.pool[this.used++]!;
    for (let side = 0; side < 4; side++) label.box[side] = scratchBox[side]!;
    write(label, text, kind, `translate(${left.toFixed(1)}px, ${foot.toFixed(1)}px) translate(-50%, -100%)`);
    return true;
  }

  end(): void {
    for (let i = this.used; i < this.pool.length; i++) show(this.pool[i]!, false);
  }

  dispose(): void {
    for (const { element } of this.pool) element.remove();
    this.pool.length = 0;
  }

  private isFree(box: ScreenBox): boolean {
    const { _obs: pageBoxes, hits: names } = this.fleet;
    for (let i = 0; i < pageBoxes.length; i++) if (overlap(box, pageBoxes[i]!)) return false;
    for (let i = 0; i < names.length; i++) {
      const { r, y } = names[i]!;
      // A name can be tapped above and below it, too.
      if (box[0] < r[2] && r[0] < box[2] && Math.abs((box[1] + box[3]) / 2 - y) < HEIGHT) return false;
    }
    for (let i = 0; i < this.used; i++) if (overlap(box, this.pool[i]!.box)) return false;
    return true;
  }

  private makeLabel(): Label {
    const element = document.createElement('div');
    this.layer.append(element);
    return { element, text: '', kind: '', place: '', isShown: true, box: [0, 0, 0, 0] };
  }
}

function write(label: Label, text: string, kind: string, place: string): void {
  const { element } = label;
  if (label.text !== text) element.textContent = label.text = text;
  if (label.kind !== kind) {
    label.kind = kind;
    element.className = `xl ${kind}`;
  }
  if (label.place !== place) element.style.transform = label.place = place;
  show(label, true);
}

function show(label: Label, isShown: boolean): void {
  if (label.isShown === isShown) return;
  label.isShown = isShown;
  label.element.hidden = !isShown;
}
