import { readStored, removeStored, writeStored } from '#base/storage';
import { Floater, type FloaterOptions } from './layout/floater';
import { Splitter, type SplitterOptions } from './layout/splitter';

interface LayoutOptions extends FloaterOptions, SplitterOptions {
  /** The player stands elsewhere now. */
  moved(): void;
}

const KEY = 've3d.vmode';
/** As JSON. */
const FLOATS = '"float"';

/** The player shares the window with the map, or floats over it if the viewer prefers that. */
export class Layout {
  readonly floater: Floater;
  floats = readStored(KEY) === FLOATS;
  private readonly splitter: Splitter;

  constructor(private readonly options: LayoutOptions) {
    this.floater = new Floater(options);
    this.splitter = new Splitter(options);
  }

  apply(): void {
    const { panel, moved } = this.options;
    if (panel.hidden) return;
    this.floater.isOn = this.floats;
    panel.classList.toggle('floats', this.floats);
    if (this.floats) {
      this.splitter.end();
      panel.classList.remove('away');
      this.floater.apply();
    } else {
      this.splitter.apply();
    }
    moved();
  }

  get hasFoldedStats(): boolean {
    return this.splitter.hasFoldedStats;
  }

  /** Shows the boat's numbers beside the clip, or folds them away; answers false without room for them. */
  toggleStats(): boolean {
    if (!this.splitter.toggleStats()) return false;
    this.apply();
    return true;
  }

  toggle(): void {
    this.floats = !this.floats;
    if (this.floats) writeStored(KEY, FLOATS);
    else removeStored(KEY);
    this.apply();
  }

  /** The player closed. */
  end(): void {
    this.splitter.end();
  }

  /** As if nobody had moved anything yet. */
  forget(): void {
    this.floats = false;
    removeStored(KEY);
    this.floater.forget();
    this.splitter.forget();
    this.apply();
  }
}
