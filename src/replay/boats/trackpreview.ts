/*
 * Connects one `TrackPick` to both the flat map and the 3D view. Each callback asks for the mode
 * when it is called, so a switch between the two needs no new picker. A hit on a track leads to
 * `seekTrack`.
 */
import { TrackPick } from '#views/trackpick';
import type { ReplayPage } from '../page';
import { seekTrack } from './myboat';
import { speedHeelText } from './speedtext';

/** Under the pointer a track tells which moment a tap would jump to, and a boat its speed. */
export function makeTrackPreview(page: ReplayPage): void {
  const { view, fleet, tracks, tails, clock, cameras, map2d } = page;
  const canvas = view.renderer.domElement;
  const isMap = () => page.mode === '2d';
  // A map without `videoAt` counts as having no video at that point.
  const isVideo = (x: number, y: number) => !!map2d.videoAt?.(x, y);

  new TrackPick({
    canvas,
    pick: (x, y) =>
      isMap()
        ? map2d.pickTrack(x, y, clock.t)
        : tails.pickTrack(view.camera, canvas.clientWidth, canvas.clientHeight, x, y),
    // Whatever lies over a track wins: a video or a boat on the map, a name label in the 3D view.
    blocked: (x, y) => (isMap() ? isVideo(x, y) || !!map2d.boatAt(x, y) : !!fleet.labelAt(x, y)),
    name: (id) => fleet.get(id)?.info.name ?? id,
    now: () => clock.t,
    onJump: (hit) => seekTrack(page, hit),
    cancelGesture() {
      cameras.dropGesture();
      map2d.dropGesture();
    },
    boatAt(x, y) {
      if (!isMap()) return fleet.labelAt(x, y);
      return isVideo(x, y) ? null : map2d.boatAt(x, y);
    },
    speed(id, t) {
      // With a time the speed is that of the track at that moment; without one it comes from the
      // fleet's entry for the boat.
      const pose = t === undefined ? fleet.get(id)?.s : tracks.sample(id, t);
      return pose ? speedHeelText(pose.sog, pose.heel, pose.att, page.units) : null;
    },
  });
}
