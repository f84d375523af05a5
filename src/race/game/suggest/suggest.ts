import { request, successOf } from '#session/request';
import { t } from '#texts/strings';
import type { Account } from '../account';
import { powToken } from '../relayline/token';
import { cleanName } from './cleanname';
import type { Draft } from './draft';
import { drawForm } from './form';

const ADDRESS = '/race/api/suggest';
const ANSWERS: Readonly<Record<number, string>> = {
  200: 'sgThanks',
  400: 'sgBadName',
  401: 'sgSignIn',
  409: 'sgDup',
  429: 'sgLimit',
};

/** Lets signed-in players suggest a place to sail that the game lacks. */
export class Suggest {
  readonly draft: Draft;
  private form: HTMLElement | null = null;
  private update = () => {};

  constructor(
    private readonly account: Account,
    /** Where the visitor seems to be; empty when nobody knows. */
    country: string,
  ) {
    this.draft = { name: '', type: '', cc: country, sail: null, club: null, msg: '', busy: false };
    account.onChange(() => this.render());
  }

  /** Adds the form to a card. */
  mount(card: HTMLElement): void {
    this.form = document.createElement('div');
    card.append(this.form);
    this.render();
  }

  render(): void {
    if (this.form) this.update = drawForm(this.form, this, this.account);
  }

  /** Whether the draft can be sent. */
  ready(): boolean {
    const { name, type, cc } = this.draft;
    return cleanName(name) !== null && type !== '' && cc !== '';
  }

  /** Says what is wrong with a name that can't be sent; an empty one is only not written yet. */
  check(): boolean {
    const { draft } = this;
    const isClean = cleanName(draft.name) !== null;
    draft.msg = isClean || !draft.name.trim() ? '' : t('sgBadName');
    this.update();
    return isClean;
  }

  async send(): Promise<void> {
    const { draft } = this;
    if (draft.busy || !this.check() || !this.ready()) return;
    draft.busy = true;
    this.update();
    const { type, cc, sail, club } = draft;
    const place = {
      name: cleanName(draft.name),
      type,
      cc,
      ...(sail !== null && { sail }),
      ...(club !== null && { club }),
    };
    let status = await this.post(place, await powToken());
    if (status === 403) status = await this.post(place, await powToken(true));
    draft.busy = false;
    draft.msg = t(ANSWERS[status] ?? 'sgFailed');
    // The next place may well be of the same kind and country.
    if (status === 200) Object.assign(draft, { name: '', sail: null, club: null });
    this.update();
  }

  /** The status of the relay's answer; 0 without one. */
  private post(place: object, pow: string | null): Promise<number> {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${this.account.token}` };
    const body = JSON.stringify({ ...place, ...(pow && { pow }) });
    const take = async (answer: Response) => {
      if (answer.ok) await successOf(answer);
      return answer.status;
    };
    return request(ADDRESS, take, { method: 'POST', headers, body }).catch(() => 0);
  }
}
