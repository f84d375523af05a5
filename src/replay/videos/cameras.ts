import { byId } from '#base/elements';
import { ActiveCameras } from '#video/cameras/active';
import { CamerasInPicture } from '#video/cameras/inpicture';
import { MapTaps } from '#video/cameras/maptaps';
import { CamerasOnMap } from '#video/cameras/onmap';
import { ClipTip } from '#video/cameras/tip';
import type { Clips } from '#video/clips/clips';
import { ClipPoses } from '#video/clips/poses';
import type { PlayableClip, VideoPage } from '#video/types';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

interface CamerasOptions extends Pick<VideoPage, 'token' | 'nameOf'> {
  clips: Clips;
  open(clip: PlayableClip): void;
}

/** The cameras that film at the moment on show, in the picture and on the map: a tap on one opens its clip. */
export function makeCameras(page: ReplayPage, { clips, token, nameOf, open }: CamerasOptions) {
  const { api, projector, view, fleet, map2d, clock } = page;
  const cameras = new ActiveCameras(new ClipPoses(api, token), projector);
  const inPicture = new CamerasInPicture(view, fleet, byId('labels'));
  const onMap = new CamerasOnMap(cameras.list);
  const tip = new ClipTip({ nameOf, abs: (path) => api.abs(path), picked: open });
  const canvas = view.renderer.domElement;
  const openTapped = (clip: PlayableClip) => {
    // The click that browsers make of a finger's tap would land on the player, which is under the finger by then.
    canvas.addEventListener('touchend', (event) => event.preventDefault(), { once: true });
    open(clip);
  };
  const taps = new MapTaps({
    canvas,
    tip,
    isMap: () => page.mode === '2d',
    clipAt: (x, y) => onMap.clipAt(x, y),
    picked: openTapped,
  });
  map2d.videos = onMap;
  map2d.videoAt = (x, y) => onMap.clipAt(x, y);
  map2d.onPickVideo = (clip, x, y) => taps.tap(clip as PlayableClip, x, y);

  return {
    draw({ isMap, camera }) {
      cameras.update(clips.playable, clock.t, page.my.id);
      if (isMap) inPicture.hide();
      else inPicture.place(cameras.list, camera);
    },
    over({ isMap, camera, width, height }) {
      if (!isMap) inPicture.label(cameras.list, camera, width, height);
    },
    modeChanged: () => tip.hide(),
    pickTargets: () => inPicture.targets(),
    pickObject(object) {
      const clip = inPicture.clipOf(object);
      if (clip) openTapped(clip);
      return !!clip;
    },
    relang: () => tip.relang(),
  } satisfies Component;
}
