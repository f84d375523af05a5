/*
 * Carries saved preferences into the world on the screen: phone and layers at once, sail and time
 * of day only while the game is running. The sail text remembered from the race's beginning lets a
 * save that leaves it alone skip setPlayerSail.
 */
import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import { section } from '../chrome/choices';
import type { Component } from '../component';
import type { Game } from '../game';
import { todFor } from '../start/nextrace';
import { settingsRows } from './rows';
import { sailRow, sailText } from './sailrow';

/** Lets the race on the screen follow the player's choices, as far as they are not for the next one. */
export function makeSettings(game: Game, world: World): Component {
  const { prefs } = game;
  let sail = '';
  return {
    raceBegins() {
      sail = sailText(prefs);
    },
    prefsSaved() {
      world.phoneOn = prefs.phone;
      world.setLayers(prefs.layers);
      if (!game.running) return;
      if (sail !== sailText(prefs)) {
        sail = sailText(prefs);
        world.setPlayerSail(sail);
      }
      // In daily mode this is null, whatever time of day prefs.tod still holds.
      const tod = todFor(prefs);
      if (game.voyage?.kind === 'solo' && world.tod !== tod) world.setTimeOfDay(tod);
    },
    settings(card) {
      section(card, t('customise'));
      sailRow(card, game);
      settingsRows(card, game);
    },
  };
}
