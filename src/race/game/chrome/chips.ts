/*
 * Builds two buttons for the sheets; the caller puts them into a card and says what a tap does.
 */
import { make, pictured } from '#base/elements';
import { t } from '#texts/strings';

/** A choice on a sheet. */
export function chipBtn(label: string, isChosen: boolean, onTap: () => void): HTMLButtonElement {
  const className = isChosen ? 'chip on' : 'chip';
  return make('button', { type: 'button', className, onclick: onTap }, ...pictured(label));
}

/** Stays in its card's top corner. */
export function closeBtn(onTap: () => void): HTMLButtonElement {
  const button = make('button', { type: 'button', className: 'close', textContent: '✕', onclick: onTap });
  // The cross is no word, so the translated one serves as tooltip and as spoken name.
  button.title = t('close');
  button.setAttribute('aria-label', t('close'));
  return button;
}
