/*
 * Draws a searchable list of recorded sessions and reads it again after typing or a change of
 * sign-in. An answer is turned into buttons under headings by day, with the sessions opened on
 * this device below them. Making a button also notes it in `entries`, and places that are found
 * out later reach their buttons through it. So `entries` has to be emptied before a new answer is
 * drawn.
 */
import './sessions.css';

import { readRecent } from '#account/sessions/recent';
import type { SessionRow } from '#account/sessions/rows';
import { dateText } from '#account/sessions/times';
import { make, setText } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn, closeBtn } from '../chrome/chips';
import { hintLine, row } from '../chrome/choices';
import type { Game } from '../game';
import { findSessions, type SessionsFound } from './list';
import { type Found, PlaceFinder } from './placefinder';
import { placeText } from './placetext';
import { momentText } from './times';

/** So long after the last letter, what was typed is looked for, ms. */
const TYPING_MS = 300;

/**
 * Outside the class, so that places found for one picker are still known to the next.
 */
const places = new PlaceFinder();

/** The sheet of recorded sessions to sail in. */
export function drawSessions(game: Game, card: HTMLElement): void {
  new Picker(game, card);
}

interface Entry {
  id: string;
  element: HTMLElement;
  place: HTMLElement;
  /** A session that was opened before stays in the list, even where it has too little to sail in. */
  isRecent: boolean;
}

class Picker {
  private readonly account: HTMLElement;
  private readonly search = make('input', { type: 'search', autocomplete: 'off', className: 'field' });
  private readonly list = make('div');
  private readonly none = make('p', { textContent: t('sessNone') });
  private entries: Entry[] = [];
  /** Only what the newest read brings is shown. */
  private latest = 0;

  constructor(
    private readonly game: Game,
    card: HTMLElement,
  ) {
    const { search, list } = this;
    const back = () => game.toMenu();
    card.append(closeBtn(back), make('h2', { textContent: t('sessTitle') }));
    card.append(make('p', { textContent: t('sessIntro') }));
    this.account = hintLine(card, '');
    search.placeholder = search.ariaLabel = t('sessSearch');
    card.append(search, list);
    row(card).append(chipBtn(t('back'), false, back));

    let typing: ReturnType<typeof setTimeout> | undefined;
    search.addEventListener('input', () => {
      // Each letter starts the wait anew: a word typed quickly costs one read.
      clearTimeout(typing);
      typing = setTimeout(() => void this.read(), TYPING_MS);
    });
    // After a sign-in the list is read again: it then holds the player's own sessions.
    const stop = game.account?.signIn.onChange(() => {
      // The listener outlives the sheet, and removes itself at the first change that finds the
      // list out of the page.
      if (list.isConnected) void this.read();
      else stop?.();
    });
    void this.read();
  }

  private async read(): Promise<void> {
    const read = ++this.latest;
    // Later reads leave the old entries standing until their answer is in.
    if (!this.entries.length) this.draw([make('p', { textContent: t('sessLoadingList') })]);
    const found = await findSessions(this.search.value, this.game.account?.signIn).catch((error) => {
      console.warn('sessions', error);
      return null;
    });
    // If read 1 answers after read 2 has begun, 1 is not 2 and its answer is dropped, failure
    // included.
    if (read !== this.latest || !this.list.isConnected) return;
    // Before `foundIn`, which fills it through `entry`. Old entries left here would have their
    // places looked up again and would count in `showPlace`.
    this.entries = [];
    if (found) {
      this.writeAccount(found.isSignedIn);
      this.draw(this.foundIn(found));
    } else this.draw([make('p', { className: 'trouble', textContent: t('sessListFail') })]);
  }

  private writeAccount(isSignedIn: boolean): void {
    const { account, address } = this.game;
    setText(this.account, address.app ? '' : t(isSignedIn ? 'sessSignedIn' : 'sessPublicOnly'));
    if (isSignedIn || !account?.on) return;
    const button = make('button', { type: 'button', className: 'link', textContent: t('acctSignIn') });
    button.onclick = () => account.open();
    this.account.append(' ', button);
  }

  /** What was found, and below it what was opened on this device. */
  private draw(content: Node[]): void {
    // `content` was built before this call, so found sessions come first in `entries`. That
    // matters because `PlaceFinder` takes only the first 60 ids.
    const recent = readRecent().map((one) => this.entry(one, true));
    this.list.replaceChildren(...content, ...(recent.length ? [group(t('sessRecent'), recent)] : []));
    places.want(
      this.entries.map(({ id }) => id),
      (id, found) => this.showPlace(id, found),
    );
  }

  private foundIn({ live, past, day }: SessionsFound): Node[] {
    const content: Node[] = day ? [make('p', { textContent: t('sessOnDay', { day }) })] : [];
    if (live.length) {
      content.push(
        group(
          t('sessLive'),
          live.map((one) => this.entry(one)),
        ),
      );
    }
    // A Map keeps the order of insertion, so the days follow the order of `past`. Sessions without
    // a start share the heading "–".
    const days = new Map<string, HTMLElement[]>();
    for (const one of past) {
      const date = one.start === null ? '–' : dateText(one.start);
      days.set(date, [...(days.get(date) ?? []), this.entry(one)]);
    }
    for (const [date, entries] of days) content.push(group(date, entries));
    this.none.hidden = live.length + past.length > 0;
    return [...content, this.none];
  }

  private entry(
    { id, name, start, boats, code }: Pick<SessionRow, 'id' | 'name' | 'start'> & Partial<SessionRow>,
    isRecent = false,
  ): HTMLElement {
    // The title is the name, else the time, else the id. The time is a fact only beside a name, or
    // it would stand there twice.
    const time = start === null ? '' : momentText(start);
    const facts = [
      // The others stand under a heading with their day.
      isRecent && start !== null ? dateText(start) : '',
      name ? time : '',
      boats ? t('sessBoats', { n: boats }) : '',
      code === name ? '' : code,
    ];
    const place = make('small', { textContent: t('sessPlaceWait') });
    const element = make(
      'button',
      { type: 'button', className: 'opt', onclick: () => void this.game.openSession(id) },
      make('b', { textContent: name || time || id }),
      make('small', { textContent: facts.filter(Boolean).join(' · ') }),
      place,
    );
    this.entries.push({ id, element, place, isRecent });
    return element;
  }

  private showPlace(id: string, found: Found | null): void {
    // A session can be listed twice, as found and as recent; both buttons get the place.
    for (const { element, place, isRecent } of this.entries.filter((entry) => entry.id === id)) {
      setText(place, found?.place ? placeText(found.place, this.game.lang) : '');
      // Only a clear `false` hides a session: one that could not be read (null) stays.
      element.hidden = !isRecent && found?.isWorth === false;
      // The parent is the section from `group`; with its last button hidden, the heading goes too.
      const others = element.parentElement!;
      others.hidden = !others.querySelector('button:not([hidden])');
    }
    // Recent sessions do not count: if both of two found ones are hidden, the note appears even
    // above a recent one.
    this.none.hidden = this.entries.some(({ element, isRecent }) => !isRecent && !element.hidden);
  }
}

function group(title: string, entries: HTMLElement[]): HTMLElement {
  return make('section', {}, make('h3', { textContent: title }), ...entries);
}
