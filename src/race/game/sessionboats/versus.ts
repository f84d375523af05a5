/*
 * Sets the player's numbers beside those of one recorded boat. The constructor makes the frame and
 * the column heads; the first `write` adds the rows, and later ones only change their texts. Below
 * the table stand the distance between the two and the moment the comparison counts from.
 */
import { make, setText } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { momentText } from '../sessionpicker/times';
import { type Boats, ME } from './boats';
import { columnOf } from './values';
import { dotOf, nameOf, type View, type Ways } from './view';

/** The player beside one recorded boat, over the time that both have sailed. */
export class Versus implements View {
  readonly element: HTMLElement;
  private readonly table = make('table');
  private readonly rows: { label: HTMLElement; cells: [HTMLElement, HTMLElement] }[] = [];
  private readonly apart = make('p');
  private readonly since = make('p');

  constructor(
    private readonly boats: Boats,
    readonly boat: string,
    ways: Ways,
  ) {
    const name = nameOf(boats, boat);
    const heads = [ME, boat].map((id) => make('th', { scope: 'col' }, dotOf(boats, id), nameOf(boats, id)));
    // The empty cell keeps the heads clear of the column of labels.
    this.table.append(make('tr', {}, make('td'), ...heads));
    this.element = make(
      'div',
      { className: 'versus' },
      make(
        'div',
        { className: 'row2' },
        chipBtn(`‹ ${name}`, false, () => ways.toCard(boat)),
      ),
      make('h2', { textContent: t('cdCompareTitle', { name }) }),
      this.table,
      this.apart,
      this.since,
    );
  }

  write(): void {
    const { boats, boat } = this;
    const { hasWind } = boats;
    const mine = columnOf(boats.numbers(ME), { isMe: true, hasWind });
    // `since` takes off what the boat had at `startMs`: 5000 m now less 1200 m then shows as 3.80
    // km. With `numbers` its column would count from the beginning of the session, and the two
    // would not compare.
    const theirs = columnOf(boats.since(boat), { isMe: false, hasWind });
    for (const [i, { label }] of mine.entries()) {
      // Rows are found by index, so both columns must keep the same cells in the same order at
      // every call.
      const row = this.rows[i] ?? this.addRow();
      setText(row.label, label);
      for (const [column, { value, unit }] of [mine[i]!, theirs[i]!].entries()) {
        setText(row.cells[column]!, unit ? `${value} ${unit}` : value);
      }
    }
    const pose = boats.pose(boat);
    // The distance needs a pose at this very moment; in a gap of the recording the line says so,
    // while the table stays.
    setText(this.apart, pose ? t('cdApart', { m: boats.apart(pose) }) : t('cdNoPos'));
    setText(this.since, t('cdSince', { time: momentText(boats.voyage.run.startMs, { sec: true }) }));
  }

  private addRow() {
    const row = {
      label: make('th', { scope: 'row' }),
      cells: [make('td'), make('td')] as [HTMLElement, HTMLElement],
    };
    this.table.append(make('tr', {}, row.label, ...row.cells));
    this.rows.push(row);
    return row;
  }
}
