import { make, setText } from '#base/elements';
import { t } from '#texts/strings';
import type { HudWorld } from '../around';
import { BoardIcon } from './boardicon';
import { show } from './chip';

const CALL_MS = 1500;

/** Tells of each move of the centreboard, also of those that the boat makes by itself. */
export class BoardCall {
  callUntil = 0;
  private readonly icon = new BoardIcon();
  private readonly text = make('span');
  private readonly element = make(
    'div',
    { id: 'rxBoardCall', role: 'status', hidden: true },
    this.icon.element,
    this.text,
  );
  private shown: HudWorld['boardEvt'];

  constructor(private readonly world: HudWorld) {
    document.body.append(this.element);
  }

  /** What moved before this race is no news. */
  reset(): void {
    this.shown = this.world.boardEvt;
    this.hide();
  }

  update(now: number, boardAt: number): void {
    const { boardEvt } = this.world;
    if (boardEvt && boardEvt !== this.shown) {
      this.shown = boardEvt;
      this.callUntil = now + CALL_MS;
      setText(this.text, t(boardEvt.up ? 'boardCallUp' : 'boardCallDown'));
    }
    this.icon.move(boardAt);
    show(this.element, now < this.callUntil);
  }

  hide(): void {
    this.callUntil = 0;
    show(this.element, false);
  }
}
