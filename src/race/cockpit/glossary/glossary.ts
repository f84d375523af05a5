/*
 * Fills one dialog with up to two lists of terms and their explanations, the keys only where a
 * mouse or the like is found, and ends it with a button that closes it. As its id is fixed,
 * opening it again replaces the open one.
 */
import './glossary.css';

import { make } from '#base/elements';
import { fillText } from '#texts/languages';
import { t } from '#texts/strings';
import { openDialog } from '../dialog';
import { KEYS, TERMS, WORDS } from './entries';

/** Whoever has a mouse has a keyboard, too. */
const HAS_KEYS = '(any-pointer: fine), (any-hover: hover)';

/** Explains the keys and the instruments' abbreviations; answers how to close it. */
export function openGlossary(): () => void {
  return openDialog({
    id: 'rxGloss',
    label: t('glossTitle'),
    fill(card, close) {
      if (matchMedia(HAS_KEYS).matches) {
        card.append(
          heading('k_title'),
          list(KEYS.map(([keys, text]) => [make('kbd', {}, fillText(keys, { drag: t('k_drag') })), t(text)])),
        );
      }
      // Heel is looked up as ph_k_heel, as WORDS names it; SOG has no entry there and goes to t
      // under its own name.
      card.append(
        heading('glossTitle'),
        list(TERMS.map((term) => [make('b', {}, t(WORDS[term] ?? term)), t(`gl_${term}`)])),
      );
      const closer = make('button', { type: 'button', textContent: t('autoMarkCardClose') });
      closer.addEventListener('click', close);
      card.append(closer);
    },
  });
}

function heading(key: string): HTMLElement {
  return make('h2', { textContent: t(key) });
}

function list(rows: [HTMLElement, string][]): HTMLElement {
  return make('dl', {}, ...rows.flatMap(([term, text]) => [make('dt', {}, term), make('dd', {}, text)]));
}
