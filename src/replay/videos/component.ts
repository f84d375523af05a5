/*
 * Joins the clips, the player, the list and the marks to the replay page and hands the page one
 * component for them all. The parts know each other only through the callbacks given here: a clip
 * picked in the list, on a mark or on a boat's card goes to the player, and the player moves the
 * timeline. The player and the list refer to each other, so those callbacks may run only after
 * both are built.
 */
import { appToken } from '#session/api/appbridge';
import { t } from '#texts/lang';
import { Clips } from '#video/clips/clips';
import { VideoPanel } from '#video/editor/panel';
import { Player } from '#video/player/player';
import type { PlayableClip, VideoPage } from '#video/types';
import { PLACING } from '../camera/freeroom';
import { writeBarWidths } from '../chrome/barwidth';
import { takeEscape } from '../chrome/escape';
import { confirmBox } from '../chrome/popups';
import { Sheet } from '../chrome/sheets';
import { toast } from '../chrome/toast';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { BoatClips } from './boatclips';
import { makeCameras } from './cameras';
import { VideoChip } from './chip';
import { goToFilmed } from './filmedboat';
import { bindVideoKeys } from './keys';
import { makeMarks } from './marks';
import { makeStats } from './stats';

/** px; a narrower window has no room for the map between an open sheet and a clip. */
const ROOM_FOR_BOTH = 1200;

/** What was filmed of the session: the list of it, and a player that keeps step with the replay. */
export function makeVideos(page: ReplayPage): Component | undefined {
  const { api, clock, timeline, signIn, viewMode, room } = page;
  // Leaves before anything is built, so that without videos no clips are loaded and no keys are
  // bound.
  if (!viewMode.videos) return undefined;
  // A function rather than a value: each call sees the sign-in as it is then, and falls back to
  // the app's token.
  const token = () => signIn.token() || appToken();
  const clips = new Clips({ api, token, watchOnly: viewMode.readOnly });
  const videoPage = videoPageOf(page, token);

  // Does nothing until the player has opened and taken the Escape key; closing then calls what was
  // handed back.
  let giveBackEscape = () => {};
  const stats = makeStats(page, { page: videoPage, hide: () => player.toggleStats() });
  const player: Player = new Player({
    api,
    clips,
    page: videoPage,
    clock,
    timeline,
    stats,
    room,
    order: PLACING.player,
    play: () => timeline.userPlay(),
    pause: () => timeline.userPause(),
    wake: () => page.wake(),
    // An open list rules it out at any width; an open sheet does so only below 1200 px.
    hasRoom: () => !list.isOpen && (innerWidth >= ROOM_FOR_BOTH || !Sheet.anyOpen()),
    opened() {
      giveBackEscape = takeEscape(() => {
        // Escape closes an open sheet first, as sheets lie above the player.
        if (!Sheet.closeAny()) player.close();
      });
    },
    closed: () => giveBackEscape(),
    picked(clip) {
      goToFilmed(page, clip);
      list.makeWay();
    },
    hasSheetBelow: () => Sheet.bottomMode() && Sheet.anyOpen(),
    divided: () => page.map2d.refit(),
    toggleList: () => list.toggle(),
    removeSound: (clip) => void removeSound(clip),
  });
  // Beside the clip, the lower bar has another width.
  room.divide(() => writeBarWidths());
  let giveBackListEscape = () => {};
  const list: VideoPanel = new VideoPanel({
    api,
    clips,
    page: videoPage,
    clock,
    room,
    order: PLACING.videoList,
    play: (clip) => player.play(clip),
    opened() {
      giveBackListEscape = takeEscape(() => list.toggle(false));
    },
    closed: () => giveBackListEscape(),
  });
  const chip = new VideoChip(clips, () => list.toggle());
  const cameras = makeCameras(page, {
    clips,
    token,
    nameOf: videoPage.nameOf,
    open: (clip) => player.open(clip),
  });
  const marks = makeMarks(page, {
    clips,
    nameOf: videoPage.nameOf,
    play: (clip) => player.play(clip),
    hear(clip, t) {
      // Seeks first, so that the player opens with the clock already at the moment of the sound.
      timeline.seekTo(t);
      player.open(clip);
    },
  });
  const boatClips = new BoatClips({
    clips,
    nameOf: videoPage.nameOf,
    play(clip) {
      // Beside the clip, the sheet would leave nothing of the map.
      page.boatSheet?.panel.close();
      player.play(clip);
    },
  });
  // Bound before the load starts, so that the first reading also brings up the chip.
  clips.onRead(() => chip.render());
  void clips.load();
  bindVideoKeys(player);
  Sheet.onCover = () => {
    // The list would lie over the sheet.
    if (Sheet.anyOpen()) list.toggle(false);
    room.measure();
  };

  async function removeSound(clip: PlayableClip): Promise<void> {
    const title = t('Remove the sound of this video for good? This cannot be undone.');
    // Nothing is removed unless the box is confirmed; the list then does the work, also when the
    // player asked for it.
    if (await confirmBox({ title, body: [], ok: t('Remove sound') })) await list.removeSound(clip);
  }

  // Later members replace earlier ones of the same name. So `show` and `relang` below have to call
  // those of the marks and cameras themselves, or these would no longer run.
  return {
    ...cameras,
    ...marks,
    keepTime: ({ now }) => player.tick(now),
    show({ now }) {
      marks.show();
      stats.tick(player.clip, now);
    },
    cardRows: (id) => boatClips.show(id),
    namesChanged: () => boatClips.render(),
    boatPicked: (id) => stats.pick(id),
    relang() {
      chip.render();
      list.relang();
      player.relang();
      stats.relang();
      cameras.relang();
      marks.relang();
      boatClips.render();
    },
    rightsChanged() {
      if (clips.authChanged()) player.forgetLayout();
    },
  };
}

function videoPageOf({ fleet, roster }: ReplayPage, token: () => string): VideoPage {
  // A boat that the fleet doesn't hold goes by its id.
  const nameOf = (id: string) => fleet.get(id)?.info.name ?? id;
  return {
    token,
    // Built at each call, so that it carries the names of that moment.
    roster: () => roster.map(({ id, role }) => ({ id, name: nameOf(id), role })),
    nameOf,
    toast,
  };
}
