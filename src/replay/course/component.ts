import { byId } from '#base/elements';
import { ManoeuvreStore } from '#session/manoeuvres';
import { Extras } from '#views/extras';
import { Layers, type LayersFrame } from '#views/layers';
import { isPhone } from '../chrome/narrow';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { readGun } from './gun';

declare module '../page' {
  interface ReplayPage {
    manoeuvres: ManoeuvreStore;
    /** The course's marks and lines, distance rings and manoeuvre flags. */
    extras: Extras;
    /** Tactical graphics on the water. */
    layers: Layers;
  }
}

/** What is drawn on the water besides the boats and their tracks. */
export function makeCourse(page: ReplayPage): Component {
  const { view, fleet, tracks, weather, projector, tails, map2d, my, url, api } = page;
  page.manoeuvres = new ManoeuvreStore(tracks, weather);
  const extras = new Extras({
    view,
    fleet,
    tracks,
    proj: projector,
    labelsEl: byId('labels'),
    manoeuvres: page.manoeuvres,
    tails,
  });
  const layers = new Layers({ view, fleet, extras, lite: isPhone() });
  page.extras = extras;
  page.layers = layers;
  map2d.extras = extras;
  extras.myId = my.id;
  showOnWater(page);
  layers.setStored(url.prefs.layers);

  void extras.loadCourse(api).catch(() => null);
  void readGun(api).then((gun) => {
    extras.gunMs = gun;
    layers.gunMs = gun;
  });

  const tick: LayersFrame = { t: 0, dt: 0, playing: false, wind: null, myId: my.id };
  return {
    myBoatChanged() {
      extras.myId = page.my.id;
    },
    activityCame() {
      layers.activity = page.activity;
    },
    draw({ dt, wind, camera, width, height, isMap }) {
      const { clock } = page;
      tick.camera = camera;
      tick.t = clock.t;
      tick.dt = dt;
      tick.playing = clock.playing;
      tick.wind = wind;
      tick.myId = page.my.id;
      layers.tick(tick);
      layers.update3d(camera, width, height, isMap ? map2d.mpp : 0);
      if (isMap) extras.update(clock.t, camera, width, height, true);
    },
    // The boats' names have their places by now, and the course's texts give way to them.
    over({ camera, width, height, isMap }) {
      if (!isMap) extras.update(page.clock.t, camera, width, height, false);
    },
  };
}

/** As the viewer likes it. */
export function showOnWater({ extras, url }: ReplayPage): void {
  const { track, rings, marks } = url.prefs;
  extras.showMarkers = track === 'tack' || track === 'man';
  extras.showRings = rings === '1';
  extras.showCourse = marks !== '0';
}
