import './boatsheet.css';

import { byId, setPictured } from '#base/elements';
import { t } from '#texts/lang';
import { setMyBoat } from '../boats/myboat';
import { isNarrow } from '../chrome/narrow';
import { Panel } from '../chrome/panel';
import type { ReplayPage } from '../page';
import { BoatCard } from './card';
import { isFixed } from './facts';
import type { BoatFilter } from './filter';
import { BoatList } from './list';

/** Numbers that change faster cannot be read, ms. */
const EVERY_MS = 250;

/** All boats of the session, or all about one of them, under the name in the top bar. */
export class BoatSheet {
  readonly panel: Panel;
  private readonly button = byId<HTMLButtonElement>('title');
  private readonly list: BoatList;
  private readonly card: BoatCard;
  private writtenAt = Number.NEGATIVE_INFINITY;
  private listScroll = 0;
  /** What had the focus when the card was asked for. */
  private cameFrom: HTMLElement | null = null;

  constructor(
    private readonly page: ReplayPage,
    filter: BoatFilter,
  ) {
    this.list = new BoatList(page, filter, {
      pick: (id) => this.pick(id),
      open: (id) => this.openCard(id),
    });
    this.card = new BoatCard(page, () => this.backToList());
    this.panel = new Panel({
      id: 'boatsheet',
      title: () => t('Boats'),
      button: this.button,
      onOpen: () => this.refresh(),
      onClose: () => this.closed(),
    });
    this.panel.body.append(this.list.element, this.card.element);
    this.panel.body.addEventListener('focusin', ({ target }) => {
      const { classList } = this.panel.element;
      if (target instanceof HTMLInputElement) classList.add('typing');
      // On a card the sheet shrinks again once the name is typed. In the list it stays tall after a search: a row must
      // not move away from under the finger that taps it.
      else if (this.card.id && !(target as Element).closest('form')) classList.remove('typing');
    });
    this.button.disabled = false;
    this.refresh();
  }

  openCard(id: string): void {
    const { panel, card, list } = this;
    const cameFrom = document.activeElement as HTMLElement | null;
    if (!panel.isOpen) {
      panel.open();
      this.cameFrom = cameFrom;
    } else if (!card.id) {
      this.listScroll = panel.body.scrollTop;
    }
    panel.element.classList.remove('typing');
    card.show(id);
    list.element.hidden = card.id !== null;
    panel.body.scrollTop = 0;
    card.focus();
  }

  /** For a button that shows one boat's card and puts it away again. */
  toggleCard(id: string): void {
    if (this.panel.isOpen && this.card.id === id) this.panel.close();
    else this.openCard(id);
  }

  /** Something about the boats has changed. */
  refresh(): void {
    this.writeCount();
    const { isOpen, element } = this.panel;
    if (!isOpen) return;
    const hadFocus = element.contains(document.activeElement);
    if (this.card.id) this.card.render();
    else this.list.render();
    // A pressed control may be gone with what it did: the keyboard goes on from the sheet.
    const focused = document.activeElement;
    if (hadFocus && (!element.contains(focused) || focused!.closest('[hidden]'))) {
      element.focus({ preventScroll: true });
    }
  }

  relang(): void {
    this.panel.relang();
    this.refresh();
  }

  /** In every frame. */
  update(now: number): void {
    if (!this.panel.isOpen || now - this.writtenAt < EVERY_MS) return;
    this.writtenAt = now;
    if (this.card.id) this.card.update();
    else this.list.update();
  }

  private pick(id: string): void {
    setMyBoat(this.page, id);
    if (isNarrow()) this.panel.close();
  }

  private backToList(): void {
    const { id } = this.card;
    this.card.hide();
    this.list.element.hidden = false;
    this.list.render();
    this.panel.body.scrollTop = this.listScroll;
    if (id) this.list.focus(id);
  }

  private closed(): void {
    this.panel.element.classList.remove('typing');
    this.card.hide();
    this.list.element.hidden = false;
    // The sheet has given the focus to its own button.
    if (document.activeElement === this.button) this.cameFrom?.focus();
    this.cameFrom = null;
  }

  private writeCount(): void {
    const { roster, fleet } = this.page;
    const boats = roster.filter((info) => !isFixed(info));
    const n = boats.length;
    const h = boats.filter(({ id }) => fleet.hidden.has(id)).length;
    const count = byId('t-count');
    setPictured(count, h ? `⛵${n - h}/${n}` : `⛵${n}`);
    count.hidden = false;
    this.button.ariaLabel = h
      ? t('Boats: {n}, {h} hidden. Tap for the list', { n, h })
      : t('Boats: {n}. Tap for the list', { n });
  }
}
