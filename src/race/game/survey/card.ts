import './survey.css';

import { make, textAround } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { toggleBtn } from '../chrome/choices';
import { type Answers, endLine } from './rules';

interface Question {
  q: number;
  text: string;
  options: readonly string[];
  /** Any number of options may be chosen. */
  many?: boolean;
}

/** Statistics know options by their place here. */
export const QUESTIONS: readonly Question[] = [
  { q: 1, text: 'sv_q1', options: ['sv_q1a', 'sv_q1b', 'sv_q1c', 'sv_q1d'] },
  { q: 2, text: 'sv_q2', options: ['sv_q2a', 'sv_q2b', 'sv_q2c', 'sv_q2d', 'sv_q2e'], many: true },
];

/** For so long after it opened, nobody can have meant to tap it. */
const UNTOUCHED_MS = 500;
/** An icon is drawn in its place, as not every device has this emoji. */
const BOAT = '⛵';

/** Told of every step. */
export interface Answering {
  answered(q: number, options: number[]): void;
  /** The last question was answered. */
  finished(): void;
  notNow(q: number): void;
  never(q: number): void;
  /** The player has read the thanks. */
  closed(): void;
}

/** Shows one question after another, then the thanks. Answers how to take the card away. */
export function openCard(answering: Answering): () => void {
  const answers: Answers = {};
  const card = make('section', { id: 'survey', role: 'dialog', ariaLive: 'polite', tabIndex: -1 });
  // Enter chooses here; in the results behind it would sail again.
  card.addEventListener('keydown', (event) => event.stopPropagation());
  // A thumb on its way to a button of the results still reaches it.
  card.style.pointerEvents = 'none';
  setTimeout(() => {
    card.style.pointerEvents = '';
  }, UNTOUCHED_MS);
  document.body.append(card);
  ask(0);
  return () => card.remove();

  function ask(i: number): void {
    const question = QUESTIONS[i]!;
    const { q, text, many } = question;
    const answer = (options: number[]) => {
      answers[q] = options;
      answering.answered(q, options);
      if (i + 1 < QUESTIONS.length) ask(i + 1);
      else thank();
    };
    fill(
      [
        make('small', { textContent: t('sv_title', { i: i + 1, n: QUESTIONS.length }) }),
        make('b', { textContent: t(text) }),
      ],
      ...(many ? manyOf(question, answer) : [oneOf(question, answer)]),
      make(
        'div',
        { className: 'sv-foot' },
        chipBtn(t('sv_notNow'), false, () => answering.notNow(q)),
        chipBtn(t('sv_never'), false, () => answering.never(q)),
      ),
    );
  }

  function thank(): void {
    answering.finished();
    const line = endLine(answers);
    const boat = make('i', { className: 'boat-icon', textContent: BOAT });
    fill(
      [make('b', {}, ...textAround(t('sv_thanks').replace(BOAT, '{boat}'), 'boat', boat))],
      ...(line ? [make('p', { className: 'sv-line', textContent: t(`sv_${line}`) })] : []),
      make('div', { className: 'sv-foot' }, chipBtn(t('close'), true, answering.closed)),
    );
  }

  function fill(top: HTMLElement[], ...below: HTMLElement[]): void {
    const isFocused = card.contains(document.activeElement);
    card.ariaLabel = top.at(-1)!.textContent;
    card.replaceChildren(make('div', { className: 'sv-top' }, ...top), ...below);
    // Or the next key would go to the results.
    if (isFocused) card.focus();
  }
}

function oneOf({ options }: Question, answer: (options: number[]) => void): HTMLElement {
  const buttons = options.map((key, i) =>
    make('button', { type: 'button', className: 'sv-opt', textContent: t(key), onclick: () => answer([i]) }),
  );
  return make('div', { className: 'sv-opts' }, ...buttons);
}

function manyOf({ options }: Question, answer: (options: number[]) => void): HTMLElement[] {
  const chosen = options.map(() => false);
  const next = make('button', {
    type: 'button',
    className: 'big sv-next',
    textContent: t('sv_next'),
    disabled: true,
    onclick: () => answer([...chosen.keys()].filter((i) => chosen[i])),
  });
  const buttons = options.map((key, i) => {
    const button = toggleBtn(t(key), false, () => {
      chosen[i] = !chosen[i];
      button.classList.toggle('on', chosen[i]);
      button.ariaPressed = String(chosen[i]);
      next.disabled = !chosen.includes(true);
    });
    button.classList.replace('chip', 'sv-opt');
    return button;
  });
  return [
    make('p', { className: 'sv-hint', textContent: t('sv_pickAny') }),
    make('div', { className: 'sv-opts' }, ...buttons),
    make('div', { className: 'btns' }, next),
  ];
}
