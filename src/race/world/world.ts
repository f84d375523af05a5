import type { Race } from '#race/sim/race';
import type { ScreenBox } from '#world/fleet/types';
import { createScene, type View } from '#world/scene/scene';
import type { SunPosition } from '#world/scene/sun';
import type { VenueEntry } from '#world/venue/files';
import { RaceCamera } from './camera/camera';
import { type GuideTarget, GuideView } from './guidearrow/guideview';
import { chosenSun, recordedSun } from './light';
import type { CrewMove, LabelledGhost, PhoneScreen, Services, Wishes } from './piece';
import { RaceStage } from './stage/stage';
import type { Telltales } from './telltales/telltales';
import { drawVenue, planVenue, type WorldVenue } from './venue';

export type { CameraMode, LabelledGhost } from './piece';
export type { WorldVenue } from './venue';

/** Narrower windows get the lighter scene, CSS px. */
const PHONE_WIDTH = 600;
const BUBBLE_MS = 2200;

/** The game's 3D picture; one for the page's life. It draws a race and never steps it. First `setVenue`, then `setRace`
 *  with a race on that venue's map, then `frame` once for each picture. */
export class World implements Wishes {
  readonly view: View;
  readonly lite: boolean;
  venue: WorldVenue | null = null;
  /** The time of day that the player chose; null for a summer's afternoon. */
  tod: string | null = null;

  timeS = 0;
  covered: readonly ScreenBox[] = [];
  layersOn: ReadonlySet<string> = new Set();
  showNoGo = 0;
  phoneHud: PhoneScreen | null = null;
  phoneOn = true;
  autoLabel = '';
  onAutoMarkTap: ((markId: string) => void) | null = null;

  /** The beginner's guide; the page says its lines and keeps its advice here. */
  readonly guide: GuideView;
  guideOut: GuideTarget | null = null;

  private readonly camera: RaceCamera;
  private stage: RaceStage | null = null;
  /** The race asked for last: others that are still loading are not to be shown. */
  private coming: RaceStage | null = null;
  private venueTurn: Promise<unknown> = Promise.resolve();

  /** Throws when the page can get no 3D picture. */
  constructor(
    canvas: HTMLCanvasElement,
    readonly labelsEl: HTMLElement,
  ) {
    this.view = createScene(canvas);
    this.camera = new RaceCamera(this.view);
    this.guide = new GuideView(this.view);
    this.lite = matchMedia('(pointer: coarse)').matches || (innerWidth || screen.width) < PHONE_WIDTH;
  }

  /** The device has taken the picture away, as phones do when they need its memory; most soon give it back. */
  get isLost(): boolean {
    return this.view.renderer.getContext().isContextLost();
  }

  get pointer(): ScreenBox {
    return this.guide.pointerBox;
  }

  /** The race that is drawn. */
  get race(): Race | null {
    return this.stage?.race ?? null;
  }

  get cam(): RaceCamera['cam'] {
    return this.camera.cam;
  }

  /** Builds a place; it fails with nothing changed when there is no sailing there. */
  setVenue(entry: VenueEntry): Promise<WorldVenue> {
    const venue = this.venueTurn.then(() => this.goTo(entry));
    this.venueTurn = venue.catch(() => null);
    return venue;
  }

  /** Shows a race once its boats are loaded; until then the one before stays. */
  async setRace(
    race: Race,
    ghosts: readonly LabelledGhost[] = [],
    layersOn: ReadonlySet<string> = new Set(),
  ): Promise<void> {
    const { view, labelsEl, lite, camera } = this;
    this.setLayers(layersOn);
    const stage = new RaceStage({ view, race, ghosts, labelsEl, lite, camera, wishes: this });
    this.coming = stage;
    await stage.load().catch((error) => {
      stage.dispose();
      throw error;
    });
    if (this.coming !== stage) {
      stage.dispose();
      return;
    }
    stage.open();
    // Only now, so that what both use need not be made again.
    this.stage?.dispose();
    this.stage = stage;
    this.cam.init = false;
  }

  /** Draws one picture; `dt` is in seconds, 0 while the race is paused. */
  frame(dt: number): void {
    this.timeS += dt;
    this.view.resize();
    this.stage?.frame(dt);
    this.drawGuide();
    this.view.render(this.timeS);
  }

  setTimeOfDay(tod: string | null): void {
    this.tod = tod;
    this.shine((lat, lon) => chosenSun(tod, lat, lon));
  }

  /** The light of a recorded moment, epoch ms. */
  setSunAt(ms: number): void {
    this.tod = null;
    this.shine((lat, lon) => recordedSun(ms, lat, lon));
  }

  setPlayerSail(sail: string): void {
    if (this.stage) this.stage.fleet.resail(this.stage.race.me.id, sail);
  }

  setLayers(ids: Iterable<string>): void {
    this.layersOn = new Set(ids);
  }

  /** Turns the view by a drag of so many px. */
  lookBy(dx: number, dy: number): void {
    this.camera.turn(dx, dy);
  }

  /** A factor above 1 goes further away. */
  zoomBy(factor: number): void {
    this.camera.zoom(factor);
  }

  /** Locks the view where it was turned, or frees it again; returns whether it is locked now. */
  lookLock(): boolean {
    const { look } = this.camera;
    look.lock = !look.lock;
    return look.lock;
  }

  bubble(id: string, text: string, ms = BUBBLE_MS): void {
    this.services?.bubble?.(id, text, ms);
  }

  crewAct(id: string, kind: CrewMove): void {
    this.services?.crewAct?.(id, kind);
  }

  boardVis(id = 'me'): number {
    return this.services?.boardVis?.(id) ?? 0;
  }

  get boardEvt(): Services['boardEvt'] | null {
    return this.services?.boardEvt ?? null;
  }

  phonePick(clientX: number, clientY: number): { x: number; y: number } | null {
    return this.services?.phonePick?.(clientX, clientY) ?? null;
  }

  /** Whose name stands at a place of the window, px. */
  labelAt(x: number, y: number): string | null {
    return this.stage?.fleet.labelAt(x, y) ?? null;
  }

  playerTells(): Telltales | null {
    return this.services?.playerTells?.() ?? null;
  }

  /** Drawn for the last picture. */
  get triangles(): number {
    return this.view.renderer.info.render.triangles;
  }

  private drawGuide(): void {
    if (!this.race) return;
    const { me, cls } = this.race;
    this.guide.frame(me.p.finished === null ? this.guideOut : null, me.st, cls, this.timeS);
  }

  private get services(): Services | undefined {
    return this.stage?.services;
  }

  private async goTo(entry: VenueEntry): Promise<WorldVenue> {
    if (this.venue?.id === entry.id) return this.venue;
    const plan = await planVenue(entry);
    this.venue?.built.dispose();
    this.venue = null;
    this.venue = await drawVenue(plan, this.view.scene, this.lite);
    this.setTimeOfDay(this.tod);
    return this.venue;
  }

  private shine(sunAt: (lat: number, lon: number) => SunPosition): void {
    if (!this.venue) return;
    const { azimuthDeg, elevationDeg } = sunAt(...this.venue.pack.center);
    this.view.setSun(azimuthDeg, elevationDeg);
  }
}
