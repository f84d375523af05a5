/*
 * Builds the card of one boat once, then `write` refreshes only the status text and the cells. The
 * player's card stops short in the constructor: it gets no comparison, phone or note. The panel
 * writes right after it shows the card, so nothing here needs numbers before that.
 */
import { type Cell, Cells } from '#base/cells';
import { make, setText } from '#base/elements';
import type { Accuracy } from '#session/accuracy';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { type Boats, ME } from './boats';
import { cardCells, positionCell } from './values';
import { dotOf, factsOf, nameOf, type View, type Ways } from './view';

/** All that is known of one boat now. */
export class BoatCard implements View {
  readonly element = make('div', { className: 'one' });
  readonly boat?: string;
  private readonly status = make('span');
  private readonly cells = new Cells();

  constructor(
    private readonly boats: Boats,
    private readonly accuracy: Accuracy,
    private readonly id: string,
    ways: Ways,
  ) {
    const { element, status, cells } = this;
    const isMe = id === ME;
    const chips = make(
      'div',
      { className: 'row2' },
      chipBtn(t('cdBoats'), false, () => ways.toList()),
    );
    const facts = [...factsOf(boats, id), isMe ? '' : t('cdRecorded')].filter(Boolean);
    // The status comes last, in an element of its own, so that `write` can change it without
    // touching the facts before it.
    const line = make('small', {}, ...facts.map((fact) => `${fact} · `), status);
    element.append(
      chips,
      make(
        'div',
        { className: 'head' },
        dotOf(boats, id),
        make('h2', { textContent: nameOf(boats, id) }),
        line,
      ),
      cells.element,
    );
    if (isMe) return;
    // Stays undefined on the player's card. The panel reads it to tell which recorded boat is on
    // show, so it must be set by the time the constructor ends.
    this.boat = id;
    chips.append(chipBtn(t('cdCompare'), true, () => ways.toComparison(id)));
    // Relies on the panel, which makes cards only for the player and for ids that it finds in the
    // fleet.
    const { phone } = boats.info(id)!;
    if (phone?.model) {
      const model = phone.codename ? `${phone.model} (${phone.codename})` : phone.model;
      element.append(make('p', { textContent: t('cdPhone', { model }) }));
    }
    element.append(make('p', { textContent: t('cdNote') }));
  }

  write(): void {
    const { boats, id, status, cells } = this;
    const numbers = boats.numbers(id);
    setText(status, t(numbers.has ? 'cdOnWater' : 'cdNoPos'));
    cells.write([...cardCells(numbers, { isMe: id === ME, hasWind: boats.hasWind }), this.position()]);
  }

  /** Null while it is being read. */
  private position(): Cell | null {
    const { boats, accuracy, id } = this;
    if (id === ME) return { label: t('cdGame'), value: t('cdExact') };
    const entry = accuracy.entryAt(id, boats.voyage.ms);
    // Undefined and null differ here: undefined leaves the cell out for now, while null goes on to
    // `positionCell`, which says that there is no fix.
    return entry === undefined ? null : positionCell(entry);
  }
}
