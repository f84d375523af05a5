import { byId } from '#base/elements';
import { t } from '#texts/lang';

type Text = string | (() => string);

let shown: Text = () => t('Loading…');

/** The one line in the middle of the page; an empty text hides it. A function's text follows the page's language. */
export function status(text: Text): void {
  shown = text;
  writeStatus();
}

export function writeStatus(): void {
  const line = byId('status');
  line.textContent = typeof shown === 'function' ? shown() : shown;
  line.hidden = line.textContent === '';
}
