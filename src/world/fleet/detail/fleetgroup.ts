import { DrawPool } from './drawpool';
import { ShownGroup } from './shown';

/** Holds every boat, and what draws them together. */
export class FleetGroup extends ShownGroup {
  readonly pool = new DrawPool();

  constructor() {
    super();
    this.name = 'fleet';
    this.add(this.pool);
  }

  /** The renderer calls this right before it draws, when all boats have been moved. */
  override updateMatrixWorld(force?: boolean): void {
    super.updateMatrixWorld(force);
    this.pool.follow();
  }
}
