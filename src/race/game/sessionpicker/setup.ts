/*
 * Draws the setup sheet of the session in `game.session`, which has to be set by then. Race or
 * free sail is picked here, and the minute of a free sail with the slider from `drawMoment`. Both
 * write into the session's one `choice`, which the voyage copies when the player starts.
 */
import './sessions.css';

import { dateText } from '#account/sessions/times';
import { make } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn, closeBtn } from '../chrome/chips';
import { gridEl, hintLine, opt, row } from '../chrome/choices';
import type { Game } from '../game';
import { RecordedVoyage } from '../sessionrun/voyage';
import { drawMoment } from './moment';
import type { OpenedSession, SailChoice } from './opened';
import { venueText } from './placetext';
import { momentText } from './times';

const MOST_NAMES = 8;

/** One session, and how to sail in it. */
export function drawSetup(game: Game, card: HTMLElement): void {
  const session = game.session!;
  const { data, hasRace, choice } = session;
  const { meta, entry, setup } = data;
  const back = () => game.toMenu();
  const choose = (change: Partial<SailChoice>) => {
    // Changed in place, as the session keeps this object: the redraw and a later visit find the
    // same choice.
    Object.assign(choice, change);
    game.sheets.redraw();
  };
  card.append(
    closeBtn(back),
    make('h2', { textContent: meta.name || t('sessTitle') }),
    make('p', { textContent: `${dateText(meta.start)} · ${venueText(entry, game.lang)}` }),
  );
  hintLine(card, fleetText(session));

  if (hasRace) {
    const hint = t('sessRaceHint', { time: momentText(setup.gunMs!) });
    gridEl(card).append(
      opt(t('sessRace'), hint, choice.race, () => choose({ race: true })),
      opt(t('sessFree'), t('sessFreeHint'), !choice.race, () => choose({ race: false })),
    );
  } else hintLine(card, t('sessFreeOnly'));
  // The slider sets `choice.at` without a redraw, so it is not replaced while it is dragged.
  if (!choice.race) drawMoment(card, session);
  hintLine(card, t('sessGhostNote'));

  row(card).append(
    chipBtn(t('sessOther'), false, () => game.toSheet('sessions')),
    chipBtn(t('menu'), false, back),
  );
  const go = make('button', { id: 'goBtn', type: 'button', className: 'big', textContent: t('play') });
  go.onclick = () => void game.sail(new RecordedVoyage(game, session));
  card.append(make('div', { className: 'go-bar' }, go));
}

function fleetText({ data: { split, cls } }: OpenedSession): string {
  const names = split.fleet.map(({ name }) => name);
  // With 10 boats the count says 10, and 8 names and the dots follow.
  const more = names.length > MOST_NAMES ? ' …' : '';
  const fleet = `${names.slice(0, MOST_NAMES).join(', ')}${more}`;
  return `${t('sessBoats', { n: names.length })} · ${t(`cls_${cls}`)}: ${fleet}`;
}
