import { t } from '#texts/strings';
import type { Game } from '../game';
import type { Rooms } from './rooms';

/** Asks something of live rooms, whose script is loaded for whoever wants to race others. */
export async function withRooms(game: Game, wish: (rooms: Rooms) => Promise<void>): Promise<void> {
  try {
    const { makeRooms } = await import('./component');
    game.rooms ??= makeRooms(game);
  } catch (error) {
    console.warn('rooms', error);
    game.toast(t('liveOffline'));
    return;
  }
  await wish(game.rooms);
}
