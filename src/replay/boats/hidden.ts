import { isStation } from '#session/roster/boattypes';
import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    hidden: HiddenBoats;
  }
}

/** The boats that are not drawn. The viewer's own always is. */
class HiddenBoats {
  /** Taken off this screen by the viewer; stations and committee boats are from the start. */
  readonly byViewer: Set<string>;
  /** Left out by the boat list's filter. */
  filteredOut: ReadonlySet<string> = new Set();

  constructor(private readonly page: ReplayPage) {
    const { hide } = page.url;
    const ids = hide === null ? this.byDefault() : hide.split(',').filter((id) => page.fleet.get(id));
    this.byViewer = new Set(ids);
    this.apply();
  }

  /** To be called after any change of the two sets, of the fleet, or of the viewer's boat. */
  apply(): void {
    const { fleet, my, components } = this.page;
    const hidden = new Set([...this.byViewer, ...this.filteredOut]);
    hidden.delete(my.id);
    fleet.hidden = hidden;
    this.page.addressAt = 0;
    components.tell('boatsChanged');
  }

  /** The viewer's choice as the address carries it; null while it is the default one. */
  forAddress(): string | null {
    const chosen = listed(this.byViewer);
    return chosen === listed(this.byDefault()) ? null : chosen;
  }

  private byDefault(): string[] {
    return this.page.roster.filter(isStation).map(({ id }) => id);
  }
}

function listed(ids: Iterable<string>): string {
  return [...ids].sort().join(',');
}

export function makeHidden(page: ReplayPage): void {
  page.hidden = new HiddenBoats(page);
}
