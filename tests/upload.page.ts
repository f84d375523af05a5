/*
 * Shows the video panel of one session on a bare page, opened by a test through
 * `window.openVideos`. The clips and the panel share one `Api` and one token.
 */
import { FreeRoom } from '#base/freeroom';
import { Api } from '#session/api';
import { Clips } from '#video/clips/clips';
import { VideoPanel } from '#video/editor/panel';

/** The clips of one session and their list, without a replay around them. */
function openVideos(session: string, token: string): void {
  const api = new Api('', session);
  const clips = new Clips({ api, token: () => token });
  const page = {
    token: () => token,
    roster: () => [
      { id: 'ltu-755', name: 'Seagull', role: 'sailor' as const },
      { id: 'coach-1', name: 'Coach', role: 'coach' as const },
    ],
    nameOf: (id: string) => id,
    toast: (text: string) => void document.body.append(text),
  };
  // There is no replay to steer, so the clock stands at 0 and the callbacks do nothing.
  const panel = new VideoPanel({
    api,
    clips,
    page,
    clock: { t: 0 },
    room: new FreeRoom({ picture: document.body, least: { width: 0, height: 0 } }),
    order: 0,
    play() {},
    opened() {},
    closed() {},
  });
  // Opens only after the clips have loaded; if loading fails, the panel stays shut.
  void clips.load().then(() => panel.toggle(true));
}

Object.assign(window, { openVideos });
