import './windbox.css';

/** North up. The wind's arrow has its feathers where the wind comes from. */
const DIAL = `<svg viewBox="-20 -20 40 40" aria-hidden="true">
  <circle r="17.5"/>
  <path class="tick" d="M0-19.5 2.2-15.6h-4.4z"/>
  <text y="11">—</text>
  <g class="heading" visibility="hidden"><path d="M0 2V-15"/><circle cy="-15" r="1.6"/></g>
  <g class="wind" visibility="hidden">
    <path d="M0-16.5V1M-3-16 0-13 3-16"/><path class="head" d="M0 6-4.2-1.5h8.4z"/>
  </g>
</svg>`;

/** The dial with the wind and my boat's heading. */
export class WindVane {
  private readonly wind: Needle;
  private readonly heading: Needle;
  private readonly dash: SVGElement;

  constructor(host: HTMLElement) {
    host.insertAdjacentHTML('afterbegin', DIAL);
    const dial = host.firstElementChild!;
    this.wind = new Needle(dial.querySelector('.wind')!);
    this.heading = new Needle(dial.querySelector('.heading')!);
    this.dash = dial.querySelector('text')!;
  }

  /** Degrees that the wind blows from and that my boat heads to; null for what is not known. */
  set(twd: number | null, heading: number | null): void {
    if (this.wind.set(twd)) this.dash.setAttribute('visibility', twd === null ? 'visible' : 'hidden');
    this.heading.set(heading);
  }
}

class Needle {
  /** Whole degrees, as drawn. */
  private shown: number | null = null;

  constructor(private readonly element: SVGElement) {}

  /** Answers whether anything changed. */
  set(degrees: number | null): boolean {
    const next = degrees === null ? null : Math.round(degrees);
    if (next === this.shown) return false;
    this.shown = next;
    this.element.setAttribute('visibility', next === null ? 'hidden' : 'visible');
    if (next !== null) this.element.setAttribute('transform', `rotate(${next})`);
    return true;
  }
}
