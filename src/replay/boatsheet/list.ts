/*
 * Shows the session's boats under the filter chips and a search box, with stations and marks in a
 * second part and the hidden boats of the roster in a third. A full render puts the rows in roster
 * order, then applies the search and writes the numbers; an update between renders writes the
 * numbers alone. Rows are kept by boat id and used again, while the choice of who is taken off
 * lives in the page's hidden state.
 */
import './list.css';

import { make, setText } from '#base/elements';
import { isStation } from '#session/roster/boattypes';
import { t } from '#texts/lang';
import type { ReplayPage } from '../page';
import { isFixed } from './facts';
import type { BoatFilter } from './filter';
import { HiddenRow } from './hiddenrow';
import { BoatRow, type RowPresses, searchKey } from './row';
import { ListTools } from './tools';

/** Fewer boats are found at a glance. */
const SEARCH_FROM = 9;

/**
 * The little that `fill` needs, so that both kinds of row go through the same code.
 */
interface Row {
  element: Element;
  render(): void;
}

/** Every boat of the session in the service's order. Rows stay the same elements for the page's life, so that neither
 *  the scroll nor the focus is lost when something about them changes. */
export class BoatList {
  readonly element = make('div', { className: 'boatlist' });
  private readonly search = make('input', { type: 'search', autocomplete: 'off', spellcheck: false });
  private readonly boats = make('ul', { role: 'list' });
  private readonly fixedHeading = make('h3');
  private readonly stations = make('button', { type: 'button', className: 'chip' });
  private readonly fixedHead = make('div', { className: 'head' }, this.fixedHeading, this.stations);
  private readonly fixed = make('ul', { role: 'list' });
  private readonly hiddenHeading = make('h3');
  private readonly hidden = make('ul', { role: 'list' });
  private readonly tools: ListTools;
  private readonly rows = new Map<string, BoatRow>();
  private readonly hiddenRows = new Map<string, HiddenRow>();

  constructor(
    private readonly page: ReplayPage,
    filter: BoatFilter,
    private readonly presses: RowPresses,
  ) {
    this.tools = new ListTools(page, filter);
    this.search.oninput = () => this.applyQuery();
    this.stations.onclick = () => this.toggleStations();
    this.element.append(this.tools.element, this.search, this.boats);
    this.element.append(this.fixedHead, this.fixed, this.hiddenHeading, this.hidden);
  }

  render(): void {
    const { roster } = this.page;
    this.tools.render();
    const boats = roster.filter((info) => !isFixed(info));
    // Marks and stations do not count: with 8 sailing boats the field is hidden, with 9 it shows.
    this.search.hidden = boats.length < SEARCH_FROM;
    this.search.placeholder = t('Find a boat');
    this.search.ariaLabel = t('Find a boat');
    const rowOf = (info: (typeof roster)[number]) =>
      held(this.rows, info.id, () => new BoatRow(this.page, info, this.presses));
    fill(this.boats, boats.map(rowOf));
    this.renderFixed(roster.filter(isFixed).map(rowOf));
    this.renderHidden();
    // Must follow the filling of the lists: a row made just now has not met the query yet, and the
    // heading of the fixed part depends on the rows in place.
    this.applyQuery();
    this.update();
  }

  /** The numbers follow the playhead. */
  update(): void {
    // Takes in the rows that the search hides, so their numbers are right as soon as they show
    // again.
    for (const row of this.rows.values()) row.update();
  }

  /** Back at the boat whose card was open. */
  focus(id: string): void {
    this.rows.get(id)?.focusOpener();
  }

  private renderFixed(rows: BoatRow[]): void {
    const stations = this.stationIds();
    const { byViewer } = this.page.hidden;
    // With one of two stations hidden this is false, and the button offers to hide the other. For
    // no stations `every` gives true, but the button is then hidden.
    const areHidden = stations.every((id) => byViewer.has(id));
    setText(this.fixedHeading, t('Stations and marks'));
    this.stations.hidden = stations.length === 0;
    setText(this.stations, areHidden ? t('Show stations') : t('Hide stations'));
    this.stations.ariaPressed = String(areHidden);
    fill(this.fixed, rows);
  }

  private renderHidden(): void {
    const { hiddenBoats } = this.page.roster;
    this.hiddenHeading.hidden = hiddenBoats.length === 0;
    setText(this.hiddenHeading, `${t('Hidden')} (${hiddenBoats.length})`);
    const rowOf = (boat: (typeof hiddenBoats)[number]) =>
      held(this.hiddenRows, boat.id, () => new HiddenRow(this.page, boat));
    fill(this.hidden, hiddenBoats.map(rowOf));
  }

  private applyQuery(): void {
    // The rows compare against text that went through `searchKey`, so the query must too. An empty
    // query is contained in any text and shows all rows.
    const query = searchKey(this.search.value.trim());
    for (const row of this.rows.values()) row.element.hidden = !row.matches(query);
    this.fixedHead.hidden = !this.fixed.querySelector('li:not([hidden])');
  }

  private toggleStations(): void {
    const { hidden } = this.page;
    const stations = this.stationIds();
    // Settled before the loop, because the loop changes the very set it asks about. If only some
    // are hidden, the first press hides the rest and the next one brings them all back.
    const areHidden = stations.every((id) => hidden.byViewer.has(id));
    for (const id of stations) {
      if (areHidden) hidden.byViewer.delete(id);
      else hidden.byViewer.add(id);
    }
    hidden.apply();
  }

  private stationIds(): string[] {
    return this.page.roster.filter(isStation).map(({ id }) => id);
  }
}

/**
 * Gives the row already made for this id, and calls `make` only the first time.
 */
function held<Made>(all: Map<string, Made>, id: string, make: () => Made): Made {
  const made = all.get(id) ?? make();
  all.set(id, made);
  return made;
}

/** Moves only what is out of place: an element that is moved loses the focus. */
function fill(list: Element, rows: readonly Row[]): void {
  const elements = rows.map(({ element }) => element);
  // Leftovers go first, or they would push the others out of place. From A, B, C to A, C: once B
  // is gone, C already stands at place 1 and is not moved.
  for (const old of [...list.children]) if (!elements.includes(old)) old.remove();
  for (const [place, element] of elements.entries()) {
    // Past the end this is null, and `insertBefore` with null appends.
    const there = list.children[place] ?? null;
    if (there !== element) list.insertBefore(element, there);
  }
  for (const row of rows) row.render();
}
