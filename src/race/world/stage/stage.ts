import { angDiff } from '#base/geo';
import { within } from '#base/tryagain';
import type { Race } from '#race/sim/race';
import type { WindSample } from '#race/sim/types';
import { Fleet, type FleetWind } from '#world/fleet/boats';
import { loadModel } from '#world/fleet/models';
import type { View } from '#world/scene/scene';
import type { RaceCamera } from '../camera/camera';
import type { LabelledGhost, Services, Stage, Wishes } from '../piece';
import { Pieces } from '../pieces';
import { Poses } from '../poses/poses';
import { dressFleet } from './dress';
import { drawnMarks, raceRoster } from './roster';

/** How slowly drawn boats follow their angles: hardly, as the simulation's are smooth by themselves; seconds. */
const LAG_S = 0.02;
/** The waves keep their direction until the wind comes from another one altogether, degrees: turned with every shift, they
 *  would race across the water far from the scene's origin. */
const WAVES_TURN = 30;
const OWN_BOAT_MS = 20_000;

interface StageOptions {
  view: View;
  race: Race;
  ghosts: readonly LabelledGhost[];
  labelsEl: HTMLElement;
  lite: boolean;
  wishes: Readonly<Wishes>;
  camera: RaceCamera;
}

/** One race in the picture: its boats and all that belongs to them. Nothing of it is ever used with another race. */
export class RaceStage implements Stage {
  readonly view: View;
  readonly race: Race;
  readonly ghosts: readonly LabelledGhost[];
  readonly labelsEl: HTMLElement;
  readonly lite: boolean;
  readonly wishes: Readonly<Wishes>;
  readonly markIds: readonly string[];
  readonly fleet: Fleet;
  readonly wind: WindSample = { twd: 0, tws: 0, gust: 0 };
  readonly services: Services = {};
  private readonly camera: RaceCamera;
  private readonly poses: Poses;
  private readonly fleetWind: FleetWind = { twd: 0, mps: 0 };
  private pieces: Pieces | null = null;
  private wavesFrom: number;

  constructor({ view, race, ghosts, labelsEl, lite, wishes, camera }: StageOptions) {
    this.view = view;
    this.race = race;
    this.ghosts = ghosts;
    this.labelsEl = labelsEl;
    this.lite = lite;
    this.wishes = wishes;
    this.camera = camera;
    this.wavesFrom = race.wind.twd0;
    this.markIds = drawnMarks(race.course);
    this.poses = new Poses(ghosts, this.markIds);
    this.fleet = new Fleet(view, raceRoster(race, ghosts, this.markIds), this.poses, labelsEl);
    this.fleet.lagS = LAG_S;
    this.fleet.myId = race.me.id;
  }

  /** Loads the boats' models; to be followed by `open`. Fails when that of the player's boat cannot be had; without
   *  theirs, other boats look like another class for this race. */
  async load(): Promise<void> {
    const own = within(OWN_BOAT_MS, loadModel(this.race.cls.model)).catch(() => null);
    await this.fleet.load();
    if (!(await own)) throw new Error(`no model of the player's ${this.race.cls.model}`);
  }

  open(): void {
    dressFleet(this.fleet, this.race, this.ghosts, this.markIds);
    this.pieces = new Pieces(this);
  }

  /** Brings everything to where the race is now. */
  frame(dt: number): void {
    const { race, fleet, poses, camera, wishes } = this;
    poses.update(race, dt);
    this.blow();
    fleet.update(race.t * 1000, dt, this.fleetWind, wishes.timeS);
    camera.place(race, dt, fleet.get(race.me.id)?.heel);
    this.pieces?.frame(race, dt);
    this.placeLabels();
  }

  dispose(): void {
    this.pieces?.dispose();
    this.fleet.dispose();
  }

  private blow(): void {
    const { race, wind, fleetWind, view } = this;
    const { x, z } = race.me.st;
    race.wind.at(x, z, race.t, wind);
    fleetWind.twd = wind.twd;
    fleetWind.mps = wind.tws;
    if (Math.abs(angDiff(this.wavesFrom, wind.twd)) > WAVES_TURN) this.wavesFrom = wind.twd;
    view.setWind(this.wavesFrom, wind.tws, null);
  }

  private placeLabels(): void {
    const { fleet, view, wishes, race } = this;
    const { width, height } = view.size;
    // The boat that carries the camera needs no name over it.
    const ridden = wishes.cam.mode === 'helm' ? race.me.id : null;
    fleet._obs = wishes.covered;
    fleet.updateLabels(view.camera, width, height, ridden);
  }
}
