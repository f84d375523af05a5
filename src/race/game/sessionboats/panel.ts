import './boats.css';

import { make } from '#base/elements';
import { Accuracy } from '#session/accuracy';
import { t } from '#texts/strings';
import { closeBtn } from '../chrome/chips';
import { type Boats, ME } from './boats';
import { BoatCard } from './card';
import { BoatList } from './list';
import { Versus } from './versus';
import type { View, Ways } from './view';

/** The session's boats over the water, while the sail goes on. */
export class BoatsPanel implements Ways {
  readonly element = make('div', { id: 'sessPanel', className: 'panel', role: 'dialog', hidden: true });
  private readonly accuracy: Accuracy;
  private view: View | null = null;

  constructor(
    private readonly boats: Boats,
    /** A recorded boat's card or comparison is open; null for none. */
    private readonly onBoat: (id: string | null, name?: string) => void,
  ) {
    const { element } = this;
    this.accuracy = new Accuracy(boats.voyage.session.data.api);
    element.ariaLabel = t('blTitle');
    element.dataset.covers = '';
    // Nothing here steers.
    element.addEventListener('pointerdown', (event) => event.stopPropagation());
    element.addEventListener('keydown', (event) => {
      event.stopPropagation();
      if (event.key === 'Escape') this.close();
    });
  }

  get isOpen(): boolean {
    return this.view !== null;
  }

  get isListOpen(): boolean {
    return this.view instanceof BoatList;
  }

  toList(): void {
    this.show(new BoatList(this.boats, this));
  }

  /** Opens a boat's card, or the list for a boat that is not of the fleet and has none. */
  toCard(id: string): void {
    const isKnown = id === ME || this.boats.info(id);
    if (isKnown) this.show(new BoatCard(this.boats, this.accuracy, id, this));
    else this.toList();
  }

  toComparison(id: string): void {
    this.show(new Versus(this.boats, id, this));
  }

  close(): void {
    this.view = null;
    this.element.hidden = true;
    this.onBoat(null);
  }

  /** Some four times a second. */
  write(): void {
    this.view?.write();
  }

  private show(view: View): void {
    const { element, boats } = this;
    const hadFocus = element.querySelector(':focus-visible') !== null;
    this.view = view;
    element.replaceChildren(
      closeBtn(() => this.close()),
      view.element,
    );
    element.hidden = false;
    element.scrollTop = 0;
    view.write();
    // Who uses the panel by keyboard stays in it; after a tap the keys are left to steering.
    if (hadFocus) element.querySelector<HTMLElement>('.list button, .chip')?.focus();
    if (view.boat) this.onBoat(view.boat, boats.info(view.boat)!.name);
    else this.onBoat(null);
  }
}
