import { loopSpan, type Span } from '#base/span';
import type { FollowMode } from '#session/live/rules';
import type { PlaybackClock } from '#session/types';

export interface PlayState {
  playing: boolean;
  userPaused: boolean;
  /** The slider is being dragged. */
  held: boolean;
}

export type PlayEvent = 'user-play' | 'user-pause' | 'hold' | 'release' | 'load' | 'seek';

/** The replay plays after the start and after every move of the playhead, unless the viewer paused it. */
export function playRule(state: PlayState, event: PlayEvent): PlayState {
  switch (event) {
    case 'user-play':
      return { playing: true, userPaused: false, held: false };
    case 'user-pause':
      return { ...state, playing: false, userPaused: true };
    case 'hold':
    case 'release':
    case 'load':
    case 'seek':
      return {
        ...state,
        playing: state.playing || !state.userPaused,
        held: event === 'hold' || (event !== 'release' && state.held),
      };
    default:
      return { ...state };
  }
}

/** Moves a running clock on by `dt` wall seconds. At the session's end it stops, unless the session still grows. */
export function advance(
  clock: PlaybackClock,
  dt: number,
  end: number,
  span: Span | null,
  live: FollowMode,
): void {
  // Live follow moves the clock itself.
  if (!clock.playing || clock.wait || live === 'follow') return;
  clock.t += dt * 1000 * clock.speed;
  if (span) {
    clock.t = loopSpan(clock.t, span);
  } else if (clock.t >= end) {
    clock.t = end;
    clock.playing = live === 'free';
  }
}
