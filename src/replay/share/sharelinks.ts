import { ServiceError, statusOf } from '#account/service';
import { request } from '#session/request';
import { doubtText, settle } from '#session/write';
import { t } from '#texts/lang';
import { sectionHtml } from './section';

export interface ShareLinksOptions {
  /** The API origin. */
  base: string;
  sid: string;
  /** The viewer's sign-in. */
  token(): string;
  /** The returned function removes the message. */
  toast?(message: string, ms?: number): (() => void) | undefined;
  /** Something that the section shows has changed. */
  onChange?(): void;
}

/** As the service lists them: the address itself is told only to whoever makes the link. */
export interface ListedLink {
  id: string;
  created_at?: string;
  /** Who made it. */
  by?: string;
  revoked_at?: string;
}

export interface MadeLink {
  id: string;
  url: string;
}

interface Settings {
  reveal_names?: boolean;
  race_public?: boolean;
}

/** What the service has of all this. */
interface Shared extends Settings {
  links?: unknown;
}

interface Write<Held> {
  method: string;
  address: string;
  body?: object;
  /** What was asked for, where the service has it. */
  find(shared: Shared): Held | null;
}

const FAILED_MS = 4000;
const COPY_BY_HAND_MS = 3000;
const DOUBT_MS = 10_000;
const LOST_MS = 6000;

/** A session's read-only links and its public race board: a section of a sheet that draws `html` and hands clicks on
 *  elements with `data-key` to `click`. */
export class ShareLinks {
  /** Null until they are read. */
  links: ListedLink[] | null = null;
  /** The service has said what holds: until then nothing is claimed. */
  known = false;
  /** Whoever comes by a link sees the sailors' own names. */
  reveal = false;
  racePublic = false;
  /** The link made on this page. Its address is told only once. */
  fresh: MadeLink | null = null;
  busy = false;
  err = '';
  private readonly toast: NonNullable<ShareLinksOptions['toast']>;
  private readonly onChange: () => void;
  private latestRead = 0;
  private lastSetting: Promise<unknown> = Promise.resolve();

  constructor(private readonly options: ShareLinksOptions) {
    this.toast = options.toast ?? (() => undefined);
    this.onChange = options.onChange ?? (() => {});
  }

  url(suffix = ''): string {
    return `${this.sessionUrl('/share-links')}${suffix}`;
  }

  async load(): Promise<void> {
    const read = ++this.latestRead;
    const answer = await this.read().catch(statusOf);
    // An older answer may still have a link that was revoked since.
    if (read !== this.latestRead) return;
    this.known = typeof answer !== 'number';
    if (typeof answer === 'number') {
      this.links = [];
      this.err = answer === 401 || answer === 403 ? '' : t('Could not load the share links');
    } else {
      this.links = liveLinks(answer.links);
      this.reveal = answer.reveal_names === true;
      this.racePublic = answer.race_public === true;
      this.err = '';
    }
    this.onChange();
  }

  /** Reads again what could not be read. */
  retry(): void {
    if (this.links && !this.known) void this.load();
  }

  async create(): Promise<void> {
    if (this.busy) return;
    this.busy = true;
    this.onChange();
    try {
      const before = new Set(this.links?.map(({ id }) => id));
      const { id, url } = await this.write<Partial<MadeLink>>({
        method: 'POST',
        address: this.url(),
        find: ({ links }) => liveLinks(links).find((link) => !before.has(link.id)) ?? null,
      });
      if (id && url) {
        this.fresh = { id, url };
        if (await copied(url)) this.toast(t('Share link copied'));
      } else {
        this.toast(t('The link was made, but its address got lost. Revoke it and make a new one.'), LOST_MS);
      }
    } catch {
      this.toast(t('Could not create the link'), FAILED_MS);
    }
    await this.load();
    this.busy = false;
    this.onChange();
  }

  async revoke(id: string): Promise<void> {
    try {
      await this.write({
        method: 'DELETE',
        address: this.url(`/${encodeURIComponent(id)}`),
        find: ({ links }) => (liveLinks(links).some((link) => link.id === id) ? null : {}),
      });
      this.toast(t('Link revoked: it no longer opens the replay'));
    } catch {
      this.toast(t('Could not revoke the link'), FAILED_MS);
    }
    if (this.fresh?.id === id) this.fresh = null;
    await this.load();
  }

  setReveal(on: boolean): Promise<void> {
    return this.set(this.url('/settings'), { reveal_names: on });
  }

  setRacePublic(on: boolean): Promise<void> {
    return this.set(this.sessionUrl('/race-public'), { race_public: on });
  }

  async copy(): Promise<void> {
    if (!this.fresh) return;
    if (await copied(this.fresh.url)) this.toast(t('Share link copied'));
    else this.toast(t('Select the link and copy it'), COPY_BY_HAND_MS);
  }

  /** `format` shows an epoch ms. Empty until the links are read. */
  html(format: (ms: number) => string): string {
    if (!this.links) {
      if (!this.latestRead) void this.load();
      return '';
    }
    return sectionHtml(this, this.links, format);
  }

  /** Whether the key was one of the section's. */
  click(key: string, value = ''): boolean {
    const actions: Record<string, () => Promise<void>> = {
      'share-new': () => this.create(),
      'share-copy': () => this.copy(),
      'share-revoke': () => this.revoke(value),
      'share-racepub': () => this.setRacePublic(value === '1'),
      'share-reveal': () => this.setReveal(value === '1'),
    };
    const action = Object.hasOwn(actions, key) ? actions[key] : undefined;
    void action?.();
    return action !== undefined;
  }

  /** One after the other: of two quick taps the last one counts, on the service too. */
  private set(address: string, body: Settings): Promise<void> {
    const turn = this.lastSetting.then(async () => {
      const isHeld = (shared: Shared) =>
        Object.entries(body).every(([name, value]) => shared[name as keyof Settings] === value);
      try {
        const { reveal_names = this.reveal, race_public = this.racePublic } = await this.write<Settings>({
          method: 'PUT',
          address,
          body,
          find: (shared) => (isHeld(shared) ? body : null),
        });
        this.reveal = reveal_names;
        this.racePublic = race_public;
      } catch (error) {
        const mayNot = [401, 403].includes(statusOf(error));
        this.toast(mayNot ? t('Not saved — you may not edit this session') : t('Not saved'), FAILED_MS);
      }
      this.onChange();
    });
    this.lastSetting = turn;
    return turn;
  }

  private sessionUrl(path: string): string {
    const { base, sid } = this.options;
    return `${base}/v1/sessions/${encodeURIComponent(sid)}${path}`;
  }

  private read(): Promise<Shared> {
    return this.ask('GET', this.url());
  }

  private write<Held>({ method, address, body, find }: Write<Held>): Promise<Held> {
    return settle({
      send: () => this.ask<Held>(method, address, body),
      look: async () => find(await this.read()),
      inDoubt: () => this.toast(doubtText(), DOUBT_MS),
    });
  }

  private ask<Answer>(method: string, address: string, body?: object): Promise<Answer> {
    const headers: Record<string, string> = { Authorization: `Bearer ${this.options.token()}` };
    if (body) headers['Content-Type'] = 'application/json';
    const take = (answer: Response): Promise<Answer> => {
      if (!answer.ok) throw new ServiceError(answer.status, '');
      return answer.json();
    };
    return request(address, take, { method, headers, body: body && JSON.stringify(body) });
  }
}

/** Those that still open the replay, newest first. */
export function liveLinks(list: unknown): ListedLink[] {
  if (!Array.isArray(list)) return [];
  return list
    .filter((link): link is ListedLink => !!link?.id && !link.revoked_at)
    .sort((a, b) => String(b.created_at ?? '').localeCompare(String(a.created_at ?? '')));
}

async function copied(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}
