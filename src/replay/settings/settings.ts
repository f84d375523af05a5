/*
 * Assembles the settings sheet from its sections and keeps it in step with the page. The sections
 * are made once, in the constructor, and `render` only brings them up to date. A press on a
 * preference goes through `choose` to the `apply` function given from outside, and the render that
 * follows moves the pressed state. While the panel is closed nothing is rendered, as opening it
 * does so anyway.
 */
import './gear.css';
import './settings.css';

import { byId, make } from '#base/elements';
import { t } from '#texts/lang';
import { LanguageRow } from '../chrome/languagerow';
import { Panel } from '../chrome/panel';
import type { Prefs } from '../opening/prefs';
import type { ReplayPage } from '../page';
import { ChipRow } from './chiprow';
import { type Choice, NAMES, ON_OFF, TAILS, UNITS } from './choices';
import { layerRow } from './layerrow';
import type { Section } from './section';
import { SessionRow } from './sessionrow';
import { ShareRow } from './sharerow';
import { soundRow } from './soundrow';
import { timeRows } from './timerows';
import { TrackChoices } from './trackchoices';
import { accountRow, debriefLink } from './waysout';

/**
 * The key decides the type of the value, so a tail length cannot be passed for the units.
 */
type Apply = <Key extends keyof Prefs>(key: Key, value: Prefs[Key]) => void;

/** How the viewer likes the replay, and what an editor does to its session. */
export class Settings {
  /** For the sound, which shows it and writes on it. */
  readonly soundBtn = make('button', { id: 'mute', type: 'button', className: 'chip', hidden: true });
  private readonly button = byId('gear');
  private readonly panel: Panel;
  private readonly language = new LanguageRow('set-lang');
  private readonly session: SessionRow;
  private readonly sections: readonly Section[];

  constructor(
    private readonly page: ReplayPage,
    private readonly apply: Apply,
  ) {
    this.panel = new Panel({
      id: 'setsheet',
      title: () => t('Settings'),
      button: this.button,
      side: 'right',
      // Must not run before the constructor is through, since `sections` is assigned further down.
      onOpen: () => {
        for (const section of this.sections) section.opened?.();
        this.render();
        // The sheet is drawn at once with what is known, and again when the sign-in has answered.
        // If it was closed in the meantime, the second render does nothing.
        void page.signIn.whoami().then(() => this.render());
      },
    });
    const render = () => this.render();
    // Kept in a field besides the list because `tick` calls it directly. On a read-only page it is
    // made all the same, but is not among the sections.
    this.session = new SessionRow(page, () => this.panel.close());
    const own = [...this.preferences(), ...timeRows()];
    // Inside the app and on a share link there is nothing around the replay.
    this.sections = page.viewMode.readOnly
      ? own
      : [debriefLink(page), ...own, this.session, new ShareRow(page, render), accountRow(page)];
    this.panel.body.append(this.language.element, ...this.sections.map(({ element }) => element));
    page.signIn.onChange(render);
    window.addEventListener('tfsync-state', render);
    // Writes the first texts of the button and the panel; the render at its end has no effect yet
    // on a closed sheet.
    this.relang();
    this.button.hidden = false;
  }

  /** Something that it shows may have changed. */
  render(): void {
    if (!this.panel.isOpen) return;
    for (const section of this.sections) section.render();
  }

  /** Once a second. */
  tick(): void {
    if (this.panel.isOpen) this.session.followPlayhead();
  }

  relang(): void {
    this.button.title = t('Settings');
    this.button.ariaLabel = this.button.title;
    this.panel.relang();
    this.language.relang();
    this.render();
  }

  private preferences(): Section[] {
    const { page } = this;
    const { prefs } = page.url;
    // A function rather than a value, so that each render sees the page as it is then. A known gun
    // time is enough, even without course marks.
    const hasCourse = () => page.extras.hasCourse || page.layers.gunMs !== null;
    return [
      new TrackChoices(page, (track) => this.choose('track', track)),
      this.row('tail', () => t('Track length'), TAILS),
      this.row('labels', () => t('Boat names'), ON_OFF),
      this.row('names', () => t('Sailor names'), NAMES, {
        // Where the service has put made-up names there itself, there is nothing to choose.
        isShown: () => prefs.names === 'fun' || !page.roster.some(({ fun }) => fun),
        note: () =>
          prefs.names === 'fun'
            ? t('Made-up names on this device only. Others still see the real names.')
            : '',
      }),
      this.row('rings', () => t('Rings 25 · 50 · 100 m'), ON_OFF),
      this.row('marks', () => t('Course marks'), ON_OFF, { isShown: hasCourse }),
      layerRow(page, hasCourse, (list) => this.choose('layers', list)),
      soundRow(this.soundBtn),
      this.row('units', () => t('Speed in'), UNITS),
    ];
  }

  private row<Key extends keyof Prefs>(
    key: Key,
    label: () => string,
    choices: readonly Choice<Prefs[Key]>[],
    more: { isShown?(): boolean; note?(): string } = {},
  ): Section {
    // The row holds on to this object, which `applyPref` changes in place. If `page.url.prefs`
    // were replaced by another object, `isOn` would go on reading the old one.
    const { prefs } = this.page.url;
    return new ChipRow({
      label,
      choices,
      isOn: (value) => value === prefs[key],
      choose: (value) => this.choose(key, value),
      ...more,
    });
  }

  private choose<Key extends keyof Prefs>(key: Key, value: Prefs[Key]): void {
    // A press on the value already in force ends here. Otherwise it would save again and, for the
    // sailor names, reload the page for nothing.
    if (this.page.url.prefs[key] === value) return;
    this.apply(key, value);
    this.render();
  }
}
