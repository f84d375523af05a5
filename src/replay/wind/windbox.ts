import type { Units } from '#base/units';
import type { Pose, WindReading } from '#session/types';
import { t } from '#texts/lang';
import { WindVane } from './windvane';
import './windbox.css';

export interface WindBoxOptions {
  /** The box's place on the page, empty. */
  el: HTMLElement;
  units(): Units;
  /** The boat's own line was tapped. */
  onBoat(): void;
}

/** A boat as drawn now. */
interface ShownBoat {
  s: Pick<Pose, 'sog' | 'att'> | null;
  heel: number;
  hdg: number | null;
  visible: boolean;
}

/** Numbers that change faster cannot be read, ms. */
const EVERY_MS = 250;

/** The watched boat's speed and heel, and the wind with its dial. */
export class WindBox {
  /** Opens the wind's panel. */
  readonly windButton = makeButton('hud-wind');
  /** Opens and closes that boat's card by itself. */
  private readonly boatButton = makeButton('hud-boat');
  private readonly words = document.createElement('span');
  private readonly vane = new WindVane(this.windButton);
  private readonly shown = new Map<HTMLElement, string>();
  private writtenAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly options: WindBoxOptions) {
    this.words.id = 'hud-wtxt';
    this.windButton.append(this.words);
    this.boatButton.dataset.sheetBtn = '';
    this.boatButton.addEventListener('click', options.onBoat);
    options.el.append(this.boatButton, this.windButton);
    this.relang();
  }

  relang(): void {
    this.boatButton.ariaLabel = t('My boat’s card');
    this.windButton.ariaLabel = t('Wind: where it comes from');
    this.writtenAt = Number.NEGATIVE_INFINITY;
  }

  /** `watched` is the boat that the camera follows, `mine` the dial's. */
  update(
    watched: ShownBoat | undefined,
    mine: ShownBoat | undefined,
    wind: Pick<WindReading, 'twd' | 'mps'> | null,
    now: number,
  ): void {
    this.vane.set(wind?.twd ?? null, mine?.visible && mine.s ? mine.hdg : null);
    if (now - this.writtenAt < EVERY_MS) return;
    this.writtenAt = now;
    const units = this.options.units();
    this.write(this.boatButton, boatHtml(watched, units));
    this.write(this.words, windHtml(wind, units));
  }

  private write(element: HTMLElement, html: string): void {
    if (this.shown.get(element) === html) return;
    this.shown.set(element, html);
    element.innerHTML = html;
  }
}

export function boatHtml(boat: Pick<ShownBoat, 's' | 'heel'> | undefined, units: Units): string {
  const sog = boat?.s?.sog;
  const speed = `<b>${Number.isFinite(sog) ? units.speed(sog!) : '—'}</b> ${units.speedUnit}`;
  if (!boat?.s?.att) return `<span>${speed}</span>`;
  const deg = `<b>${Math.round(Math.abs(boat.heel))}</b>°`;
  return `<span>${speed}</span><span>${t('heel {deg}', { deg })}</span>`;
}

export function windHtml(wind: Pick<WindReading, 'twd' | 'mps'> | null, units: Units): string {
  if (!wind) return t('wind {dash}', { dash: '<span><b>—</b></span>' });
  const whole = wind.mps === null ? '—' : Math.round(Number(units.speed(wind.mps)));
  const speed = `<span><b>${whole}</b><small>&nbsp;${units.speedUnit}</small></span>`;
  return t('wind {speed} from {deg}', { speed, deg: `<span><b>${Math.round(wind.twd)}</b>°</span>` });
}

function makeButton(id: string): HTMLButtonElement {
  return Object.assign(document.createElement('button'), { id, type: 'button' });
}
