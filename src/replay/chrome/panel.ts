/*
 * Builds the elements of a sheet and hands them to `Sheet`, which does the opening and closing.
 * The owner fills `body` and calls `relang` after a change of language.
 */
import './controls.css';

import { t } from '#texts/lang';
import { Sheet, type SheetOptions } from './sheets';

export interface PanelOptions extends SheetOptions {
  id: string;
  /** In the page's language as of now. */
  title(): string;
  /** Opens and closes it. */
  button: HTMLElement;
}

/** A sheet with its head and an empty body, at the page's end. */
export class Panel extends Sheet {
  readonly head: HTMLElement;
  readonly body: HTMLElement;
  private readonly heading = document.createElement('b');
  private readonly closer = document.createElement('button');
  private readonly title: () => string;

  constructor({ id, title, button, ...options }: PanelOptions) {
    const element = document.createElement('section');
    const head = document.createElement('div');
    const body = document.createElement('div');
    element.id = id;
    element.className = 'sheet';
    element.role = 'dialog';
    element.hidden = true;
    head.className = 'sheet-head';
    body.className = 'sheet-body';
    // The head must be in place before `super`, which looks for `.sheet-head` to bind the swipe.
    element.append(head, body);
    document.body.append(element);
    super(element, button, options);
    this.head = head;
    this.body = body;
    this.title = title;
    this.closer.type = 'button';
    this.closer.textContent = '✕';
    // `Sheet` closes on a click on anything with `data-close`, so this button needs no listener of
    // its own.
    this.closer.dataset.close = '';
    // `heading` and `closer` are field initialisers, which run only once `super` has returned.
    head.append(this.heading, this.closer);
    this.relang();
  }

  relang(): void {
    this.heading.textContent = this.title();
    this.element.ariaLabel = this.title();
    this.closer.ariaLabel = t('Close');
  }
}
