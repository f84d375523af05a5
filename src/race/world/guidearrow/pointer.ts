/*
 * Places, turns and labels the arrow from an Aim and a distance in metres. GuideView calls show in
 * its frame, so each value is first rounded to what can be seen and then compared with the one
 * written last. The view also hides and removes the element.
 */
import { make } from '#base/elements';
import type { Aim } from './aim';

const ARROW = '<svg viewBox="0 0 40 40"><path d="M20 2 31 35 20 28 9 35Z"/></svg>';
const KM = 1000;

/** The arrow on the screen, with the distance under it. The page is written only where something has changed. */
export class Pointer {
  readonly el = make('div', { id: 'gdPtr', ariaHidden: 'true', hidden: true });
  private readonly arrow = make('i', { innerHTML: ARROW });
  private readonly distance = make('b');
  /**
   * NaN equals nothing, not even itself, so the first show writes all the values.
   */
  private x = Number.NaN;
  private y = Number.NaN;
  private angle = Number.NaN;
  private shownDistance = Number.NaN;

  constructor() {
    this.el.append(this.arrow, this.distance);
    document.body.append(this.el);
  }

  show(aim: Aim, metres: number): void {
    this.moveTo(Math.round(aim.x), Math.round(aim.y));
    this.turnTo(Math.round(aim.angle));
    this.tell(metres);
    if (this.el.hidden) this.el.hidden = false;
  }

  private moveTo(x: number, y: number): void {
    if (x === this.x && y === this.y) return;
    this.x = x;
    this.y = y;
    this.el.style.transform = `translate(${x}px, ${y}px)`;
  }

  private turnTo(angle: number): void {
    if (angle === this.angle) return;
    this.angle = angle;
    // Only the drawing turns, so the distance stays upright. ARROW must begin with its svg tag, or
    // firstChild would be a text node.
    (this.arrow.firstChild as SVGElement).style.transform = `rotate(${angle}deg)`;
  }

  private tell(metres: number): void {
    const isFar = metres >= KM;
    // To the digit shown.
    const distance = isFar ? Math.round(metres / 100) * 100 : Math.round(metres);
    // The sign keeps the units apart: 999.6 m gives 1000 and "1000 m", 1000 m gives -1000 and "1.0
    // km". Without it the second would count as unchanged.
    const shown = isFar ? -distance : distance;
    if (shown === this.shownDistance) return;
    this.shownDistance = shown;
    this.distance.textContent = isFar ? `${(distance / KM).toFixed(1)} km` : `${distance} m`;
  }
}
