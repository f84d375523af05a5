import { byId } from '#base/elements';
import type { Game } from '../game';
import type { SheetName } from '../table';

/** Fills a sheet's empty card. Sheets keep nothing themselves: they are drawn anew from the player's choices and the
 *  race whenever something has changed. */
export type DrawSheet = (game: Game, card: HTMLElement) => void;

export interface SheetRow {
  /** The page's elements: the sheet, and the card in it. */
  sheet: string;
  card: string;
  load(): DrawSheet | Promise<DrawSheet>;
}

/** The game's sheets, of which one is open at a time. */
export class Sheets {
  /** Open, or on its way. */
  open: SheetName | null = null;
  private readonly drawings = new Map<SheetName, DrawSheet>();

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
    // Its keys would keep a keyboard from using the sheet.
    this.game().input.enabled = false;
    try {
      const draw = this.drawings.get(name) ?? (await this.rows[name].load());
      this.drawings.set(name, draw);
    } catch (error) {
      console.warn('sheet', name, error);
      // The one that came with the page always opens.
      if (this.open === name) await this.show('first');
      return;
    }
    if (this.open !== name) return;
    for (const { sheet } of Object.values(this.rows)) byId(sheet).hidden = sheet !== this.rows[name].sheet;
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
    for (const [name, { load }] of Object.entries(this.rows) as [SheetName, SheetRow][]) {
      if (!this.drawings.has(name)) this.drawings.set(name, await load());
    }
  }

  hide(): void {
    this.open = null;
    for (const { sheet } of Object.values(this.rows)) byId(sheet).hidden = true;
  }
}

function controlsIn(card: HTMLElement): Element[] {
  return [...card.querySelectorAll('button, input, select, summary, a, [tabindex]')];
}
