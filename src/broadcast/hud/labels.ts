import { make, setText } from '#base/elements';
import { t } from '#texts/lang';
import { labelOf } from '../objects';
import type { ScreenRect, TagItem, TagPlace } from '../race/taglayout';
import type { FrameInfo } from '../types';
import type { Overlay } from './overlay';

/** Px of the design: what a label needs around its point, and how near two of them may stand. */
const ROOM = { x: 70, y: 30 };
const APART = { x: 150, y: 34 };
const DOT = 40;

const KINDS: Readonly<Record<string, () => string>> = {
  Coach: () => t('Coach'),
  Committee: () => t('Committee'),
  Buoy: () => t('Buoy'),
};
const translate = (en: string) => KINDS[en]!();

interface Point {
  x: number;
  y: number;
}

interface Label {
  element: HTMLElement;
  classes: string;
  at: string;
}

/** The small names of marks, line ends, rungs and of what doesn't race. */
export class Labels {
  private readonly layer = make('div', { className: 'bc-labs' });
  private readonly pool: Label[] = [];
  private used = 0;
  private readonly taken: ScreenRect[] = [];
  private readonly named: Point[] = [];

  constructor(private readonly overlay: Overlay) {
    overlay.element('bc-tags').append(this.layer);
  }

  show(
    info: FrameInfo,
    panels: readonly ScreenRect[],
    tags: readonly TagItem[],
    places: ReadonlyMap<string, TagPlace>,
  ): void {
    this.used = this.named.length = 0;
    this.takeRoom(panels, tags, places);
    // A list of our own: the picture writes those of `info` anew in every frame.
    const marks = info.marks.filter((mark) => this.isFree(mark) && this.standsApart(mark));
    // The committee boat lies at the line's end, which says so.
    const hasEnd = info.ends.some((end) => end.end === 'b' && this.isFree(end));
    for (const thing of info.objs) {
      if (hasEnd && thing.kind === 'committee') continue;
      if (!this.isFree(thing) || !this.standsApart(thing)) continue;
      this.put(`bc-ol ${thing.kind}`, labelOf(thing.kind, thing.name, translate), thing);
    }
    for (const mark of marks) this.put('bc-ml', mark.name, mark);
    for (const end of info.ends) {
      if (this.isFree(end) && this.standsApart(end)) this.put('bc-el', nameOfEnd(end), end);
    }
    // Seen from low over the water they crowd along the horizon, and from aboard they would stand on the sail.
    for (const rung of info.shot?.kind === 'ONBOARD' ? [] : info.rungs) {
      if (!this.isFree(rung) || !this.standsApart(rung)) continue;
      this.put(rung.lead ? 'bc-rl lead' : 'bc-rl', `${rung.m} m`, rung);
    }
    while (this.pool.length > this.used) this.pool.pop()!.element.remove();
  }

  private takeRoom(
    panels: readonly ScreenRect[],
    tags: readonly TagItem[],
    places: ReadonlyMap<string, TagPlace>,
  ): void {
    const { taken, overlay } = this;
    taken.length = 0;
    taken.push(...panels);
    for (const { id, w, h, box } of tags) {
      if (box) taken.push(box);
      const { x, y, mode } = places.get(id)!;
      const dot = DOT * overlay.scale;
      if (mode === 'tag') taken.push([x, y, x + w, y + h]);
      else if (mode === 'dot') taken.push([x, y, x + dot, y + dot]);
    }
  }

  private isFree({ x, y }: Point): boolean {
    const { scale } = this.overlay;
    const across = ROOM.x * scale;
    const up = ROOM.y * scale;
    return !this.taken.some(
      ([x0, y0, x1, y1]) => x > x0 - across && x < x1 + across && y > y0 - up && y < y1 + up,
    );
  }

  /** Of two that stand close together the first is named. */
  private standsApart(point: Point): boolean {
    const { scale } = this.overlay;
    const isNear = ({ x, y }: Point) =>
      Math.abs(x - point.x) < APART.x * scale && Math.abs(y - point.y) < APART.y * scale;
    if (this.named.some(isNear)) return false;
    this.named.push(point);
    return true;
  }

  private put(classes: string, text: string, { x, y }: Point): void {
    const label = this.pool[this.used] ?? this.grow();
    this.used++;
    const at = `translate(${Math.round(x)}px,${Math.round(y)}px)`;
    if (label.classes !== classes) label.element.className = label.classes = classes;
    setText(label.element, text);
    if (label.at !== at) label.element.style.transform = label.at = at;
  }

  private grow(): Label {
    const label = { element: make('span'), classes: '', at: '' };
    this.layer.append(label.element);
    this.pool.push(label);
    return label;
  }
}

function nameOfEnd({ kind, end }: FrameInfo['ends'][number]): string {
  if (kind === 'finish') return t('Finish');
  return end === 'a' ? t('Pin') : t('Committee');
}
