import { byId, make, setText } from '#base/elements';
import { isPressKey } from '#race/cockpit/input/presses';
import type { PositionRow } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Component } from '../component';
import type { Game } from '../game';
import { kept } from './kept';

/** Who leads, and by how much. A tap leaves only the player's own row. */
export function makePositions(game: Game): Component {
  const panel = byId('pos');
  const isNarrow = matchMedia('(max-width: 599px)');
  const isSmall = matchMedia('(max-width: 599px), (max-height: 430px)');
  const [title, place] = [make('b'), make('span')];
  const rows: Row[] = [];
  panel.append(make('div', { className: 'pos-head' }, title, place));
  const fold = (isFolded: boolean) => {
    panel.classList.toggle('folded', isFolded);
    panel.ariaExpanded = String(!isFolded);
  };
  // A window that was made small or turned has no room for them any more.
  isSmall.addEventListener('change', () => fold(isSmall.matches));
  const toggle = () => fold(!panel.classList.contains('folded'));
  panel.addEventListener('click', toggle);
  panel.addEventListener('keydown', (event) => {
    if (event.target === panel && isPressKey(event)) toggle();
  });

  return {
    raceBegins({ boats }) {
      panel.hidden = boats.length < 2;
      fold(isSmall.matches);
    },
    tick(race) {
      // In a live room, others may come later, and be lost with the line.
      const isHidden = race.boats.length < 2 || Boolean(game.voyage?.isCutOff);
      if (panel.hidden !== isHidden) panel.hidden = isHidden;
      if (isHidden) return;
      const standing = race.mode === 'free' ? [] : race.positions();
      const mine = standing.findIndex(({ id }) => id === race.me.id);
      setText(title, t(standing.length ? 'positions' : 'blBoats'));
      setText(place, mine < 0 ? '' : `${isNarrow.matches ? '' : 'DTL · '}${mine + 1}/${standing.length}`);
      while (rows.length < standing.length) rows.push(new Row(panel, rows.length + 1));
      for (const [i, row] of rows.entries()) row.show(standing[i], i === mine, race.t);
    },
  };
}

/** One place of the standings. Whoever holds it changes, the row stays. */
class Row {
  private readonly element = make('div');
  private readonly name = make('span');
  private readonly gap = make('span');
  private readonly paint: (colour: string) => void;
  private readonly look: (look: string) => void;

  constructor(
    panel: HTMLElement,
    private readonly place: number,
  ) {
    const dot = make('i');
    const { element } = this;
    element.append(make('b', { textContent: String(place) }), dot, this.name, this.gap);
    this.paint = kept((colour) => {
      dot.style.background = colour;
    });
    this.look = kept((look) => {
      element.className = look;
      element.hidden = look === 'none';
    });
    panel.append(element);
  }

  show(row: PositionRow | undefined, isMe: boolean, now: number): void {
    this.look(row ? (isMe ? 'me' : '') : 'none');
    if (!row) return;
    this.paint(row.b.color);
    // In a recorded session, a tap on the row opens this boat's card.
    this.element.dataset['boat'] = isMe ? 'me' : (row.b.rec?.boatId ?? '');
    setText(this.name, isMe ? t('you') : row.b.sail);
    setText(this.gap, this.gapText(row, now));
  }

  /** While a boat's penalty time runs, others may still come in ahead of it. */
  private gapText({ finished, gap }: PositionRow, now: number): string {
    if (finished !== null) return finished <= now ? '✓' : '';
    return gap === null || this.place === 1 ? '' : `+${t('behind', { m: gap })}`;
  }
}
