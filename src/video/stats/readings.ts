/*
 * Draws a fixed row of five labelled values for one boat. The cells are built once, and every
 * `write` fills them by place, so only texts change. Signs are dropped from the numbers, and an
 * unknown value shows the MISSING mark without a unit.
 */
import { MISSING } from '#base/cells';
import { make, setText } from '#base/elements';
import type { Units } from '#base/units';
import { t } from '#texts/lang';

/** A boat's numbers at the playhead: m/s and degrees, null where unknown. */
export interface BoatReadings {
  speed: number | null;
  heading: number | null;
  heel: number | null;
  /** Toward the wind; negative away from it. */
  vmg: number | null;
  /** The course's angle to the wind. */
  windAngle: number | null;
}

/**
 * Must match the places 0 to 4 that `write` fills.
 */
const COUNT = 5;

/** The row of values above the manoeuvres. */
export class Readings {
  private readonly cells = Array.from({ length: COUNT }, () => ({
    label: make('dt'),
    value: make('b'),
    unit: make('small'),
  }));
  /**
   * Built from `cells`, so it has to be declared after them.
   */
  readonly element = make(
    'dl',
    {},
    ...this.cells.map(({ label, value, unit }) => make('div', {}, label, make('dd', {}, value, unit))),
  );

  write({ speed, heading, heel, vmg, windAngle }: BoatReadings, units: Units): void {
    this.writeSpeed(0, t('Speed'), speed, units);
    this.writeAngle(1, t('Heading'), heading);
    this.writeAngle(2, t('Heel'), heel);
    // The label carries the direction that the number loses: -2 m/s reads as downwind with the
    // speed of 2 m/s.
    this.writeSpeed(3, vmgLabel(vmg), vmg, units);
    this.writeAngle(4, t('TWA'), windAngle);
  }

  private writeSpeed(place: number, label: string, mps: number | null, units: Units): void {
    const isKnown = mps !== null;
    this.set(
      place,
      label,
      isKnown ? units.speed(Math.abs(mps)) : MISSING,
      isKnown ? ` ${units.speedUnit}` : '',
    );
  }

  private writeAngle(place: number, label: string, degrees: number | null): void {
    // A heel of -12.4 shows as 12°.
    this.set(place, label, degrees === null ? MISSING : `${Math.round(Math.abs(degrees))}°`, '');
  }

  private set(place: number, label: string, value: string, unit: string): void {
    const cell = this.cells[place]!;
    setText(cell.label, label);
    setText(cell.value, value);
    setText(cell.unit, unit);
  }
}

function vmgLabel(vmg: number | null): string {
  // Unknown has no direction, so the label stays neutral; exactly 0 counts as upwind.
  if (vmg === null) return t('VMG');
  return vmg >= 0 ? t('VMG upwind') : t('VMG downwind');
}
