import { appToken } from '#session/api/appbridge';
import { t } from '#texts/lang';
import { Clips } from '#video/clips/clips';
import { VideoService } from '#video/clips/service';
import { Edits } from '#video/editor/edits';
import { VideoPanel } from '#video/editor/panel';
import { clipPlaying } from '#video/player/around';
import { Player } from '#video/player/player';
import type { PlayableClip, VideoPage } from '#video/types';
import { takeEscape } from '../chrome/escape';
import { confirmBox } from '../chrome/popups';
import { toast } from '../chrome/toast';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { VideoChip } from './chip';
import { bindWhistleKeys } from './whistlekeys';

/** What was filmed of the session: the list of it, and a player that keeps step with the replay. */
export function makeVideos(page: ReplayPage): Component | undefined {
  const { api, clock, timeline, signIn, viewMode } = page;
  if (!viewMode.videos) return undefined;
  const token = () => signIn.token() || appToken();
  const clips = new Clips({ api, token, watchOnly: viewMode.readOnly });
  const videoPage = videoPageOf(page, token);
  const edits = new Edits({ service: new VideoService(api, token), clips, page: videoPage, changed() {} });

  let giveBackEscape = () => {};
  const player = new Player({
    api,
    clips,
    page: videoPage,
    clock,
    timeline,
    play: () => timeline.userPlay(),
    pause: () => timeline.userPause(),
    wake: () => page.wake(),
    opened() {
      giveBackEscape = takeEscape(() => player.close());
    },
    closed: () => giveBackEscape(),
    moved: () => list.layout(),
    paned(covered, refit) {
      const { left = 0, right = 0, top = 0, bottom = 0 } = covered ?? {};
      page.map2d.setPane(covered, refit);
      page.shift.setShare('pane', (left - right) / 2, (top - bottom) / 2);
      page.wake();
    },
    toggleList: () => list.toggle(),
    removeSound: (clip) => void removeSound(clip),
  });
  const list: VideoPanel = new VideoPanel({
    api,
    clips,
    page: videoPage,
    clock,
    play: (clip) => player.play(clip),
  });
  const chip = new VideoChip(clips, () => {
    const clip = player.isOpen ? null : clipPlaying(clips.playable, clock.t);
    if (clip) player.play(clip, false);
    else list.toggle();
  });
  clips.onRead(() => chip.render());
  void clips.load();
  bindWhistleKeys((direction) => player.jumpWhistle(direction));

  async function removeSound(clip: PlayableClip): Promise<void> {
    const title = t('Remove the sound of this video for good? This cannot be undone.');
    if (await confirmBox({ title, body: [], ok: t('Remove sound') })) await edits.removeSound(clip);
  }

  return {
    show: ({ now }) => player.tick(now),
    relang() {
      chip.render();
      list.relang();
      player.relang();
    },
    rightsChanged() {
      if (clips.authChanged()) player.forgetLayout();
    },
  };
}

function videoPageOf({ fleet, roster }: ReplayPage, token: () => string): VideoPage {
  const nameOf = (id: string) => fleet.get(id)?.info.name ?? id;
  return {
    token,
    roster: () => roster.map(({ id, role }) => ({ id, name: nameOf(id), role })),
    nameOf,
    toast,
  };
}
