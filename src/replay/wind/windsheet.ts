import { setText } from '#base/elements';
import type { Units } from '#base/units';
import type { Api } from '#session/api';
import type { PlaybackClock } from '#session/types';
import type { Weather } from '#session/weather';
import { buildBody, type ManualWindForm, manualAt, needsScopeChoice } from '#session/weather/manual';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import { choiceBox } from '../chrome/popups';
import type { ManualWindRemoval, Saved, WindEditing } from '../editing/types';
import { FleetWinds } from './fleetwind';
import { type WindAct, windForm } from './windform';
import { windInfo } from './windinfo';
import './windsheet.css';

/** The editor's side; the service has the last word on who may. */
export interface WindSheetEditing extends WindEditing {
  can(): boolean;
}

export interface WindSheetOptions {
  /** The sheet's content, empty. */
  body: HTMLElement;
  api: Pick<Api, 'json'>;
  weather: Pick<Weather, 'windAt' | 'windState' | 'currentAt' | 'manual'>;
  units(): Units;
  clock: Readonly<PlaybackClock>;
  /** The session's ends. */
  session: { readonly start: number };
  /** None on a page that only shows. */
  edit?: WindSheetEditing | null;
}

const CHECK_MS = 400;
const SECOND_TAP_MS = 1000;
const FORBIDDEN = 403;
/** The form's fields of the wind. */
const WIND = ['windDir', 'windSpeed'];

/** Explains the wind on show, and lets an editor set it by hand. */
export class WindSheet {
  private isOpen = false;
  private readonly info = document.createElement('div');
  private readonly form = document.createElement('form');
  private readonly status = document.createElement('p');
  private readonly fleet: FleetWinds;
  private shown = '';
  private checkedAt = Number.NEGATIVE_INFINITY;
  private busy = false;
  /** When the form was last saved, by `performance.now()`. */
  private savedAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly options: WindSheetOptions) {
    this.fleet = new FleetWinds(options.api);
    this.info.id = 'wd-info';
    this.form.id = 'wd-edit';
    this.form.noValidate = true;
    this.status.setAttribute('role', 'status');
    options.body.append(this.info, this.form, this.status);
    this.form.addEventListener('submit', (event) => {
      event.preventDefault();
      void this.act(event.submitter?.dataset.wd as WindAct);
    });
  }

  /** The page shows or hides the sheet. */
  setOpen(on: boolean): void {
    this.isOpen = on;
    if (!on) return;
    this.say('');
    this.relang();
  }

  relang(): void {
    if (!this.isOpen) return;
    this.render();
    this.renderForm();
  }

  /** Every frame; `now` is the wall clock, ms. */
  tick(now: number): void {
    if (!this.isOpen || now - this.checkedAt < CHECK_MS) return;
    this.checkedAt = now;
    this.render();
  }

  /** Never while somebody may be typing: only on opening and after a change. */
  renderForm(): void {
    const { edit, weather, clock, units } = this.options;
    this.form.hidden = !edit?.can();
    if (!edit?.can()) return;
    const { t: at } = clock;
    const focused = Array.from(this.form.elements).indexOf(document.activeElement!);
    this.form.innerHTML = windForm(manualAt(weather.manual, at), weather.windAt(at), edit.canUndo(), units());
    if (focused >= 0) this.focusAgain(focused);
  }

  async act(what: WindAct): Promise<void> {
    const { edit } = this.options;
    if (!edit?.can() || this.busy) return;
    this.busy = true;
    try {
      const saved = await this.write(what, edit);
      if (!saved) return;
      this.say(saved.ok ? done(what) : refusal(saved));
      this.render();
      // What was typed stays where it can be sent again.
      if (!saved.ok) return;
      this.renderForm();
      if (what === 'save') this.savedAt = performance.now();
    } finally {
      this.busy = false;
    }
  }

  private render(): void {
    const { clock, weather, units, session } = this.options;
    const { t: at } = clock;
    const facts = {
      at,
      start: session.start,
      wind: weather.windAt(at),
      isLoading: weather.windState(at) === 'loading',
      current: weather.currentAt(at),
      fleet: this.fleet.at(at),
    };
    const html = windInfo(facts, units());
    if (html === this.shown) return;
    this.shown = html;
    this.info.innerHTML = html;
  }

  /** Null when nothing was sent. */
  private async write(what: WindAct, edit: WindSheetEditing): Promise<Saved | null> {
    const failed = { ok: false, status: 0 };
    if (what === 'undo') return edit.undo().catch(() => failed);
    const body = what === 'clear' ? removal() : this.typed();
    if (!body) return null;
    const { t: at } = this.options.clock;
    if (needsScopeChoice(at, this.options.session.start)) {
      const scope = await askScope(what, at);
      if (!scope) return null;
      if (scope === 'from') body.from_ms = Math.round(at);
    }
    return edit.save(body).catch(() => failed);
  }

  private typed() {
    const { weather, clock } = this.options;
    const inputs = [...this.form.querySelectorAll('input')];
    const changed = inputs.filter(({ value, defaultValue }) => value !== defaultValue);
    // Whoever saves the form as it stands wants what it shows, but a second tap on "Save" wants nothing more.
    const isMeant = !changed.length && performance.now() - this.savedAt > SECOND_TAP_MS;
    // The wind fields may only show the stations' wind: saving a current must not store that as a manual wind.
    const isOwn =
      isMeant ||
      changed.some(({ name }) => WIND.includes(name)) ||
      manualAt(weather.manual, clock.t).wind !== null;
    const fields: ManualWindForm = Object.fromEntries(
      inputs.filter(({ name }) => isOwn || !WIND.includes(name)).map(({ name, value }) => [name, value]),
    );
    const { body, error } = buildBody(fields, this.options.units().kind, null);
    if (error === 'empty') this.say(t('Enter a wind or a current direction first.'));
    if (error === 'speed') this.say(t('The speed must be a number.'));
    if (error === 'dir') this.say(t('The direction must be a number of degrees.'));
    return body;
  }

  /** What was pressed may have nothing more to do: the keyboard goes on from the first field then. */
  private focusAgain(place: number): void {
    const controls = Array.from(this.form.elements) as HTMLButtonElement[];
    const same = controls[place];
    (same?.disabled === false ? same : controls[0])?.focus({ preventScroll: true });
  }

  private say(words: string): void {
    setText(this.status, words);
    if (words) this.status.scrollIntoView({ block: 'nearest' });
  }
}

function removal(): ManualWindRemoval {
  return { clear: ['wind', 'current'], from_ms: null };
}

function askScope(what: WindAct, at: number): Promise<'all' | 'from' | null> {
  const time = globalThis.TF?.time(at) ?? timeText(at);
  return choiceBox({
    title: what === 'save' ? t('Apply the wind and current to') : t('Remove the hand-set values for'),
    body: [t('The session started more than 15 minutes before this moment.')],
    options: [
      { v: 'all', label: t('The whole session') },
      { v: 'from', label: t('From {time} on', { time }) },
    ],
  });
}

function done(what: WindAct): string {
  if (what === 'undo') return t('Undone.');
  return what === 'clear' ? t('Removed.') : t('Saved.');
}

function refusal({ status }: Saved): string {
  if (status !== FORBIDDEN) return t('Not saved. Try again.');
  return t('You may not change this session (only its creator, a coach of its club or an admin).');
}
