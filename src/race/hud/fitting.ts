import { type Box, boxOf } from './fitting/boxes';
import { fitText } from './fitting/fittext';

/** The texts that float over the water, the most important first. */
const TEXTS = ['gdLine', 'hint', 'penList', 'rxBoardCall', 'msg'];
/** With the phone that stands beside the race, and a recording's timeline and boats. */
const CONTROLS =
  '#hud, #pos, #sessTl, #sessPanel, #lens, #steerPad, #sheetPad, #hikeBtn, #camBtn, .ph-dock > :not(.ph-safe)';
/** The rail itself has empty corners. */
const WITH_RAIL = `${CONTROLS}, #rxBar > *`;

/** Moves the floating texts off one another, the instruments and the controls. To be called every now and then: all of
 *  these change their sizes, and the player moves some. */
export function fitFloating(): void {
  const all = obstacles();
  const few = obstacles('few');
  const placed: Box[] = [];
  for (const id of TEXTS) {
    const text = document.getElementById(id);
    if (!text) continue;
    // The great message is short-lived and may cover the rail and even another text, before it covers an instrument.
    if (id !== 'msg') fitText(text, [...all, ...placed]);
    else if (!fitText(text, [...few, ...placed])) fitText(text, few);
    const box = boxOf(text);
    if (box) placed.push(box);
  }
}

/** What the texts have to avoid; "few" leaves out the control rail. */
export function obstacles(which: 'all' | 'few' = 'all'): Box[] {
  const elements = document.querySelectorAll<HTMLElement>(which === 'all' ? WITH_RAIL : CONTROLS);
  return Array.from(elements).flatMap((element) => boxOf(element) ?? []);
}
