import type { Component } from '../component';
import type { Game } from '../game';
import { relayHello } from '../relay/hello';
import { Suggest } from './suggest';

/** A form below the menu's places, while the relay takes suggestions. In the app, nobody types. */
export function makeSuggest(game: Game): Component | undefined {
  const { account, address, sheets } = game;
  if (!account || address.app) return;
  let suggest: Suggest | null = null;
  void relayHello().then(({ on, stats, anon_full, cc }) => {
    if (!on || !stats || !anon_full) return;
    suggest = new Suggest(account, cc);
    if (sheets.open === 'menu') sheets.redraw();
  });
  return { places: (card) => suggest?.mount(card) };
}
