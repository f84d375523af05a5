import { make, setText } from '#base/elements';
import type { HiddenBoat } from '#session/types';
import { t } from '#texts/lang';
import type { ReplayPage } from '../page';

/** A boat that nobody sees. An editor can bring it back. */
export class HiddenRow {
  readonly element = make('li', { className: 'boat off' });
  private readonly name = make('b');
  private readonly about = make('small');
  private readonly show = make('button', { type: 'button', className: 'chip' });

  constructor(
    private readonly page: ReplayPage,
    private readonly boat: HiddenBoat,
  ) {
    this.element.append(make('i', { className: 'dot' }), this.name, this.about, this.show);
    this.show.onclick = () => void this.bringBack();
  }

  render(): void {
    const { name, sail, why } = this.boat;
    setText(this.name, name);
    setText(this.about, [sail, hiddenReason(why)].filter(Boolean).join(' · '));
    this.show.hidden = !this.page.editing?.rights;
    setText(this.show, t('Show'));
    this.show.ariaLabel = t('Show {name}', { name });
  }

  /** When it shows again, the roster says so and this row goes. */
  private async bringBack(): Promise<void> {
    this.show.disabled = true;
    // `showBoat` has told the viewer that it failed.
    await this.page.editing?.showBoat(this.boat.id).catch(() => null);
    this.show.disabled = false;
  }
}

function hiddenReason(why: string | null): string {
  return why === 'idle' ? t('not on a boat — this phone did not move') : t('hidden by the coach');
}
