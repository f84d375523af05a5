import { make, setText } from './elements';

export const MISSING = '—';

/** One value of a boat's card, with what it is and, where it is missing, why. */
export interface Cell {
  label: string;
  value: string;
  unit?: string;
  why?: string;
}

/** A card's grid of values: what is missing says why. */
export class Cells {
  readonly element = make('dl');
  private readonly made: { box: HTMLElement; value: HTMLElement; unit: HTMLElement; label: HTMLElement }[] =
    [];

  /** Null leaves a value as it was. */
  write(cells: readonly (Cell | null)[]): void {
    for (const [place, cell] of cells.entries()) {
      const { box, value, unit, label } = this.made[place] ?? this.add();
      if (!cell) continue;
      setText(value, cell.value);
      setText(unit, cell.unit ? ` ${cell.unit}` : '');
      setText(label, cell.why ? `${cell.label} — ${cell.why}` : cell.label);
      const tip = cell.why ? `${cell.label}: ${cell.why}` : '';
      if (box.title !== tip) box.title = tip;
    }
  }

  /** To be called before another boat's values: where `write` gets null, the last boat's would stay. */
  clear(): void {
    this.made.length = 0;
    this.element.replaceChildren();
  }

  private add() {
    const value = make('b', { textContent: MISSING });
    const unit = make('small');
    const label = make('dt');
    const box = make('div', { className: 'cell' }, label, make('dd', {}, value, unit));
    this.element.append(box);
    const cell = { box, value, unit, label };
    this.made.push(cell);
    return cell;
  }
}
