/*
 * Keeps the yarns on the boats' and ghosts' sails moving and draws them, frame by frame. A boat's
 * state, or a ghost's pose turned into speed and wind, fills one shared input record, which
 * updates the Telltales kept under that boat's id. The rig then draws them into a batch of
 * ribbons, between its start and its finish. The player's Telltales are also handed out through
 * the stage's services.
 */
import { hypot } from '#base/numbers';
import type { Race } from '#race/sim/race';
import type { WindSample } from '#race/sim/types';
import type { Pose } from '#session/types';
import type { FleetBoat } from '#world/fleet/boats';
import { ghostBoat, type Piece, type Stage } from '../piece';
import { isInSight } from '../poses/poses';
import { feelOwn, feelSeen, makeTellInput, type SeenBoat } from './feel';
import { PLACEMENT, type Placement } from './placement';
import { Ribbons } from './ribbons';
import { Rig } from './rig';
import { type TellInput, Telltales } from './telltales';

const DEG = Math.PI / 180;
/** Metres from the eye; nobody could read them from further off. */
const NEAR = 60;
/** A ghost's speed is taken from its way: at most so fast (m/s), eased at this rate (1/s). */
const GHOST = { opacity: 0.45, fastest: 15, ease: 6 };

const scratchInput = makeTellInput();
const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };

/** A ghost as it was in the last frame. */
interface GhostTrack extends SeenBoat {
  x: number;
  z: number;
}

export function makeTelltales(stage: Stage): Piece {
  return new FleetTelltales(stage);
}

/** The telltales on the sails of all boats near the eye, and the player's wherever he is. */
class FleetTelltales implements Piece {
  private readonly tells = new Map<string, Telltales>();
  private readonly ghosts: { id: string; track: GhostTrack | null }[];
  private readonly place: Placement;
  private readonly rig: Rig | null;
  private readonly ribbons: Ribbons;

  constructor(private readonly stage: Stage) {
    const { race, fleet, ghosts, view, services } = stage;
    this.place = PLACEMENT[race.cls.id];
    this.ghosts = ghosts.map((_, i) => ({ id: ghostBoat(i), track: null }));
    const mine = fleet.get(race.me.id);
    // Without cloth on the player's boat there is no rig: the yarns are still updated, but nothing
    // is drawn.
    this.rig = mine?.cloth ? new Rig(mine, this.place) : null;
    const { pairs, leeches } = this.place;
    const drawn = race.boats.length + ghosts.length;
    // Room for two yarns a pair and one ribbon a leech on each boat and ghost, and for one more
    // set of pairs. Five of them with 3 pairs and 1 leech need 5 * 7 + 6 = 41.
    this.ribbons = new Ribbons(drawn * (2 * pairs.length + leeches.length) + 2 * pairs.length);
    view.scene.add(this.ribbons.mesh);
    // Looked up at each call, as the player's entry is made only in a frame; null until then.
    services.playerTells = () => this.tells.get(race.me.id) ?? null;
  }

  frame(race: Race, dt: number): void {
    const { fleet, view } = this.stage;
    this.ribbons.start(view.camera);
    for (const boat of race.boats) {
      const { id, kind, st } = boat;
      const drawn = fleet.get(id);
      if (!drawn || kind === 'rec' || !isInSight(boat)) continue;
      const isMine = id === race.me.id;
      // The player's yarns are updated at any distance, as others may ask for them; only the
      // drawing needs him near.
      if (!isMine && !this.isNear(drawn)) continue;
      const feel = kind === 'remote' ? feelSeen : feelOwn;
      const tells = this.stir(id, feel(st, race.cls, scratchInput), dt);
      // The player's own yarns shine through the sail, but not from under the water.
      const isClear = isMine && !scratchInput.capsized;
      if (this.isNear(drawn)) this.rig?.draw(this.ribbons, drawn, tells, 1, isClear);
    }
    for (const ghost of this.ghosts) this.frameGhost(race, ghost, dt);
    this.ribbons.finish();
  }

  dispose(): void {
    this.ribbons.dispose();
  }

  private frameGhost(race: Race, ghost: FleetTelltales['ghosts'][number], dt: number): void {
    const { id } = ghost;
    const drawn = this.stage.fleet.get(id);
    if (!drawn?.s) {
      // A ghost without a pose loses its track, so that the gap isn't measured as one great leap
      // when it is back.
      ghost.track = null;
      return;
    }
    ghost.track ??= newTrack(drawn.s);
    const { track } = ghost;
    // Before the test of distance, so that speed and position are up to date when the eye comes
    // near.
    follow(track, drawn.s, dt);
    if (!this.isNear(drawn)) return;
    race.wind.at(track.x, track.z, race.t, scratchWind);
    track.twd = scratchWind.twd;
    track.tws = scratchWind.tws;
    const tells = this.stir(id, feelSeen(track, race.cls, scratchInput), dt);
    this.rig?.draw(this.ribbons, drawn, tells, GHOST.opacity, false);
  }

  private stir(id: string, input: TellInput, dt: number): Telltales {
    let tells = this.tells.get(id);
    if (!tells) {
      tells = new Telltales(seedOf(id), this.place);
      this.tells.set(id, tells);
    }
    tells.update(dt, input);
    return tells;
  }

  private isNear({ root }: FleetBoat): boolean {
    return root.position.distanceTo(this.ribbons.eye) < NEAR;
  }
}

function newTrack({ x, z }: Pose): GhostTrack {
  // At the present pose, so that the first step measures no way. Nothing here changes `capsized`
  // and `spinUp` later, so a ghost is never read as capsized or under spinnaker.
  return { x, z, hdg: 0, v: 0, twd: 0, tws: 0, boom: 0, heel: 0, capsized: 0, spinUp: 0 };
}

function follow(track: GhostTrack, { x, z, hdg, boom, heel }: Pose, dt: number): void {
  if (dt > 0) {
    const speed = hypot(x - track.x, z - track.z) / dt;
    // At 0.05 s a frame, 0.3 of the difference is made up: from 0 toward 5 m/s gives 1.5. The
    // bound of 1 keeps a long frame from overshooting.
    track.v += (Math.min(speed, GHOST.fastest) - track.v) * Math.min(1, GHOST.ease * dt);
  }
  track.x = x;
  track.z = z;
  track.hdg = hdg ?? 0;
  track.boom = (boom ?? 0) / DEG;
  track.heel = heel;
}

/** The same on every screen, as the yarns are then too. */
function seedOf(id: string): number {
  let hash = 7;
  for (let i = 0; i < id.length; i++) hash = (hash * 31 + id.charCodeAt(i)) % 9973;
  // From 1 to 9973, never 0: the id "a" gives 7 * 31 + 97 = 314, hence 315.
  return hash + 1;
}
