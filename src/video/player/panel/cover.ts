import { make, setText } from '#base/elements';
import { t } from '#texts/lang';

/** Why there is no moving picture; empty while there is. */
export type Trouble = '' | 'outside' | 'slow' | 'behind' | 'broken';

/** What is over in less time than this, nobody needs to read about, ms. */
const LOADING_SHOWN_MS = 400;
const LEAST_SHARE = 0.005;

/** What lies over the video: a still picture with a word about it, and how loading goes. */
export class Cover {
  private readonly poster = make('img', { alt: '', hidden: true });
  private readonly note = make('p', { role: 'status' });
  readonly element = make('div', { className: 'cover', hidden: true }, this.poster, this.note);
  readonly badge = make('div', { className: 'loading', role: 'status', hidden: true });
  private trouble: Trouble = '';
  private loadingSince = 0;

  constructor() {
    this.poster.onerror = () => {
      this.poster.hidden = true;
    };
  }

  setPoster(address: string): void {
    this.poster.hidden = !address;
    if (address) this.poster.src = address;
    else this.poster.removeAttribute('src');
  }

  /** Answers whether that is something new. */
  show(trouble: Trouble): boolean {
    if (trouble === this.trouble) return false;
    this.trouble = trouble;
    this.element.hidden = !trouble;
    this.relang();
    return true;
  }

  /** Called every frame. `share`: how much of the file is here, 0 to 1. */
  showLoading(isLoading: boolean, share: number, now: number): void {
    if (!isLoading) {
      this.loadingSince = 0;
      if (!this.badge.hidden) this.badge.hidden = true;
      return;
    }
    this.loadingSince ||= now;
    if (now - this.loadingSince <= LOADING_SHOWN_MS) return;
    const percent = share > LEAST_SHARE ? ` ${Math.round(share * 100)} %` : '';
    setText(this.badge, t('Loading video…') + percent);
    this.badge.hidden = false;
  }

  relang(): void {
    setText(this.note, noteFor(this.trouble));
  }
}

function noteFor(trouble: Trouble): string {
  switch (trouble) {
    case 'outside':
      return t('The replay is outside this clip');
    case 'slow':
      return t('Slow down to watch');
    case 'behind':
      return t("Video can't keep up on this connection — the replay goes on");
    case 'broken':
      return t("This video can't be played — the replay goes on");
    default:
      return '';
  }
}
