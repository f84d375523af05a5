/*
 * Draws the chips that choose a filter and the button that brings back the boats the viewer has
 * hidden. A chip hands its choice to the boat filter and redraws this row of controls; the button
 * empties the viewer's set and has the page apply it.
 */
import { make, setText } from '#base/elements';
import { isStation } from '#session/roster/boattypes';
import { capital, t } from '#texts/lang';
import type { ReplayPage } from '../page';
import { isFixed } from './facts';
import { type BoatFilter, FILTERS, type FilterId, racingIds } from './filter';

/** Fewer boats need no filter. */
const FILTER_FROM = 3;

/**
 * Functions, so that the words are looked up at each render and not once at loading.
 */
const LABELS: Record<FilterId, () => string> = {
  all: () => capital(t('all')),
  near3: () => t('Me + 3 nearest'),
  near5: () => t('Me + 5 nearest'),
  race: () => t('Racing'),
};

/** Which boats to show, above the list. */
export class ListTools {
  readonly element = make('fieldset', { className: 'chips' });
  private readonly filters = FILTERS.map((id) => ({
    id,
    chip: make('button', { type: 'button', className: 'chip' }),
  }));
  private readonly showAll = make('button', { type: 'button', className: 'chip' });

  constructor(
    private readonly page: ReplayPage,
    private readonly filter: BoatFilter,
  ) {
    for (const { id, chip } of this.filters) {
      chip.onclick = () => {
        filter.choose(id);
        this.render();
      };
    }
    this.showAll.onclick = () => {
      page.hidden.byViewer.clear();
      page.hidden.apply();
    };
    this.element.append(...this.filters.map(({ chip }) => chip), this.showAll);
  }

  render(): void {
    const { roster, activity, hidden } = this.page;
    const isFleet = roster.filter((info) => !isFixed(info)).length >= FILTER_FROM;
    const raced = racingIds(activity).size > 0;
    for (const { id, chip } of this.filters) {
      setText(chip, LABELS[id]());
      // Marks the filter in force, not the one chosen: while "race" still waits for the activity,
      // "all" is the pressed chip.
      chip.ariaPressed = String(id === this.filter.inForce);
      chip.hidden = !isFleet || (id === 'race' && !raced);
    }
    // Stations are not counted, though a press on the button brings them back too.
    const n = roster.filter((info) => !isStation(info) && hidden.byViewer.has(info.id)).length;
    this.showAll.hidden = n === 0;
    setText(this.showAll, t('Show all ({n} hidden)', { n }));
    this.element.ariaLabel = t('Show');
    // A small fleet still gets the button while a boat is hidden.
    this.element.hidden = !isFleet && n === 0;
  }
}
