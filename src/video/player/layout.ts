import { readStored, removeStored, writeStored } from '#base/storage';
import { Floater, type FloaterOptions } from './layout/floater';
import { Splitter, type SplitterOptions } from './layout/splitter';

type LayoutOptions = FloaterOptions & SplitterOptions;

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

  /** Gives the player its part of the window, or the map the whole of it. */
  divide(): void {
    const { panel } = this.options;
    panel.classList.toggle('floats', this.floats);
    this.floater.isOn = this.floats && !panel.hidden;
    if (this.floats || panel.hidden) this.splitter.end();
    else this.splitter.apply();
  }

  get hasFoldedStats(): boolean {
    return this.splitter.hasFoldedStats;
  }

  /** Shows the boat's numbers beside the clip, or folds them away; answers false without room for them. */
  toggleStats(): boolean {
    if (!this.splitter.toggleStats()) return false;
    this.options.changed();
    return true;
  }

  toggle(): void {
    this.floats = !this.floats;
    if (this.floats) writeStored(KEY, FLOATS);
    else removeStored(KEY);
    this.options.changed();
  }

  /** As if nobody had moved anything yet. */
  forget(): void {
    this.floats = false;
    removeStored(KEY);
    this.floater.forget();
    this.splitter.forget();
    this.options.changed();
  }
}
