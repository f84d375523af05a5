import { byId } from '#base/elements';
import type { Component } from '../component';
import { kept } from './kept';

/** The part of the window, from its top left corner, in which the instrument card is at home. */
const HOME = 0.4;

/** Tells the page's styles where the card ends, so that on a phone the messages stand below it; or that it is away. */
export function makeRegion(): Component {
  const card = byId('hud');
  const root = document.documentElement;
  const setAway = kept((isAway: boolean) => document.body.classList.toggle('hud-away', isAway));
  const setBottom = kept((bottom: number | null) => {
    if (bottom === null) root.style.removeProperty('--hudb');
    else root.style.setProperty('--hudb', `${bottom}px`);
  });

  function look(): void {
    if (card.hidden) return;
    const { left, top, bottom } = card.getBoundingClientRect();
    const isHome = left < HOME * root.clientWidth && top < HOME * root.clientHeight;
    setAway(!isHome);
    setBottom(isHome ? Math.round(bottom) : null);
  }

  new ResizeObserver(look).observe(card);
  addEventListener('resize', look);
  return { cardMoved: look, raceBegins: look };
}
