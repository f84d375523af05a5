/*
 * Puts a question to the viewer in a modal dialog and gives the answer as a promise. Both exported
 * functions go through `ask`, where each way out ends in `answer`: it closes the dialog, removes
 * it and resolves, with null for Cancel, a press beside the box or a dismissal.
 */
import './sheets.css';

import { make } from '#base/elements';
import type { ConfirmText } from '#session/types';
import { t } from '#texts/lang';
import { showModal } from './modal';

export interface ChoiceText<Value> {
  title: string;
  body?: readonly string[];
  options: readonly { v: Value; label: string }[];
}

/** Asks before something is done; false for anything but the confirming button. */
export async function confirmBox({ title, body, ok }: ConfirmText): Promise<boolean> {
  return (await ask({ title, body, options: [{ v: true, label: ok }] }, 'confirm')) ?? false;
}

/** Has the viewer pick one of several ways to go on; null when none is wanted. */
export function choiceBox<Value>(text: ChoiceText<Value>): Promise<Value | null> {
  return ask(text, 'choice');
}

function ask<Value>(
  { title, body = [], options }: ChoiceText<Value>,
  kind: 'confirm' | 'choice',
): Promise<Value | null> {
  return new Promise((resolve) => {
    const popup = make('dialog', { id: 'cfm', className: kind, role: 'alertdialog', ariaLabel: title });
    // Uses `close`, which is set further down; that works because `answer` first runs on an event,
    // after the dialog is open.
    const answer = (value: Value | null) => {
      close();
      popup.remove();
      resolve(value);
    };
    const button = (label: string, value: Value | null, className: string) => {
      const made = make('button', { type: 'button', textContent: label, className });
      made.addEventListener('click', () => answer(value));
      return made;
    };

    const cancel = button(t('Cancel'), null, 'cancel');
    const chosen = options.map(({ v, label }) => button(label, v, 'ok'));
    const row = make('div', { className: 'cfm-row' });
    // Cancel stands first when confirming, last after a list of choices.
    row.append(...(kind === 'confirm' ? [cancel, ...chosen] : [...chosen, cancel]));
    const paragraphs = body.filter(Boolean).map((textContent) => make('p', { textContent }));
    popup.append(
      make('div', { className: 'cfm-box' }, make('h2', { textContent: title }), ...paragraphs, row),
    );
    popup.addEventListener('click', ({ target }) => {
      // The target is the dialog itself only when the press fell outside the box within it.
      if (target === popup) answer(null);
    });
    // A dialog has to be in the document before it can be shown as modal.
    document.body.append(popup);
    const close = showModal(popup, () => answer(null));
    // Focus starts on Cancel, so a hasty Enter does not confirm.
    cancel.focus();
  });
}
