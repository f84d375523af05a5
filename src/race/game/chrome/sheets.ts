import { byId } from '#base/elements';
import { makeModal } from '#base/modal';
import { tryAgain, within } from '#base/tryagain';
import { t } from '#texts/strings';
import type { Game } from '../game';
import type { SheetName } from '../sheettable';

/** Fills a sheet's empty card. Sheets keep nothing themselves: they are drawn anew from the player's choices and the
 *  race whenever something has changed. */
export type DrawSheet = (game: Game, card: HTMLElement) => void;

export interface SheetRow {
  /** The page's elements: the sheet, and the card in it. */
  sheet: string;
  card: string;
  load(): DrawSheet | Promise<DrawSheet>;
}

/** So long a player waits for a sheet; then there is the menu, which came with the page. */
const PATIENCE_MS = 20_000;
const SOON_MS = 400;
const TOAST_MS = 2600;

/** The game's sheets, of which one is open at a time. */
export class Sheets {
  /** Open, or on its way. */
  open: SheetName | null = null;
  /** Lets the page behind the sheet be used again, which is locked while the sheet is open. */
  private release = () => {};
  private readonly drawings = new Map<SheetName, DrawSheet>();
  private readonly coming = new Map<SheetName, Promise<DrawSheet>>();

  constructor(
    private readonly game: () => Game,
    private readonly rows: Readonly<Record<SheetName, SheetRow>>,
  ) {}

  /** Of the sheet that is open, or on its way. */
  get card(): HTMLElement | null {
    return this.open && byId(this.rows[this.open].card);
  }

  /** Opens a sheet in place of the one that is open; its script may have to be loaded first. */
  async show(name: SheetName): Promise<void> {
    this.open = name;
    // The keys that sail the boat are needed to use the sheet.
    this.game().input.enabled = false;
    const isThere = this.drawings.has(name) || (await this.waitFor(name));
    if (this.open !== name) return;
    if (!isThere) {
      this.game().toast(t('needsConn'), TOAST_MS);
      this.game().toMenu();
      return;
    }
    const { sheet, card } = this.rows[name];
    if (byId(sheet).hidden) {
      this.close();
      byId(sheet).hidden = false;
      byId(card).tabIndex = -1;
      this.release = makeModal(byId(sheet), byId(card));
    }
    this.redraw();
    this.game().components.tell('sheetShown', name);
  }

  /** Draws the open sheet again, where it was scrolled to and with the focus where it was. */
  redraw(): void {
    const draw = this.open && this.drawings.get(this.open);
    if (!draw) return;
    const card = this.card!;
    const { scrollTop } = card;
    const focused = controlsIn(card).indexOf(document.activeElement!);
    card.replaceChildren();
    draw(this.game(), card);
    card.scrollTop = scrollTop;
    (controlsIn(card)[focused] as HTMLElement | undefined)?.focus({ preventScroll: true });
  }

  /** Reads ahead what will be opened: a connection may be gone by then. */
  async fetchAll(): Promise<void> {
    for (const name of Object.keys(this.rows) as SheetName[]) await this.fetch(name);
  }

  /** Loads a sheet's script, for as long as that takes. */
  private fetch(name: SheetName): Promise<DrawSheet> {
    let coming = this.coming.get(name);
    if (!coming) {
      coming = tryAgain(async () => this.rows[name].load());
      this.coming.set(name, coming);
      coming.then(
        (draw) => this.drawings.set(name, draw),
        () => this.coming.delete(name),
      );
    }
    return coming;
  }

  /** Answers whether the sheet can be drawn now; says meanwhile that something happens. */
  private async waitFor(name: SheetName): Promise<boolean> {
    const { loadScreen } = this.game();
    let isTold = false;
    const telling = setTimeout(() => {
      isTold = this.open === name;
      if (isTold) loadScreen.show(t('loading'));
    }, SOON_MS);
    const draw = await within(PATIENCE_MS, this.fetch(name)).catch((error) => {
      console.warn('sheet', name, error);
      return null;
    });
    clearTimeout(telling);
    if (isTold && this.open === name) loadScreen.hide();
    return draw !== null;
  }

  hide(): void {
    this.open = null;
    this.close();
  }

  private close(): void {
    for (const { sheet } of Object.values(this.rows)) byId(sheet).hidden = true;
    this.release();
    this.release = () => {};
  }
}

function controlsIn(card: HTMLElement): Element[] {
  return [...card.querySelectorAll('button, input, select, summary, a, [tabindex]')];
}
