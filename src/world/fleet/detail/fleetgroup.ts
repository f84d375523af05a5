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

  /** Right before a picture is drawn, after everybody has moved what they move. */
  override updateMatrixWorld(force?: boolean): void {
    super.updateMatrixWorld(force);
    this.pool.follow();
  }
}
