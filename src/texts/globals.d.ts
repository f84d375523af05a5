/**
 * What the plain page scripts define. All of it may be missing: headless, or on a page without that script.
 * `t` stands on the window alone, so that a module that forgets to import it does not compile by accident.
 */

/** The time display. */
declare var TF: import('./timedisplay').TimeDisplay | undefined;

/** The account sync of the time display, a script of the site's own. */
declare var TFSync: { signedIn(): boolean } | undefined;

/** The page's language; the game defines it too. */
declare var i18nLang: (() => string) | undefined;

declare var setI18nLang: ((id: string) => void) | undefined;

/** Translates the marked elements below `root`, or in the whole document. */
declare var applyI18n: ((root?: ParentNode) => void) | undefined;

interface Window {
  t?: (en: string, vars?: import('./languages').TextVars | null) => string;
}

interface WindowEventMap {
  /** The page's language was switched; the detail is its id. */
  'i18n-change': CustomEvent<string>;
  /** The zone, the clock or the place hint of the time display changed. */
  'tf-change': Event;
  /** The account sync learned whether the viewer is signed in. */
  'tfsync-state': Event;
}
