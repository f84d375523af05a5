import { BoxGeometry, Mesh, MeshStandardMaterial } from 'three';
import { smooth } from '#base/numbers';
import type { FleetBoat } from '#world/fleet/boats';
import { withSkyFill } from '#world/materials/skyfill';
import type { Piece, Stage } from '../piece';

/** Seconds from all down to all up, as it is drawn. */
const SLIDE_S = 0.8;
/** Smaller changes of the simulation's board count as none. */
const STILL = 1e-5;

/** The Optimist's own board and its grip: heights when down, and how far they rise; metres. */
const OPTIMIST = { board: 0.24, grip: 0.34, rise: 0.55 };
/** The board for the ILCA, whose model has none. Its top stands a little out of the deck, and clear of the boom. */
const BLADE = { size: [0.04, 1.15, 0.3], at: [0, -0.1, 0.63], rise: 0.42 } as const;

/** A board goes on to where the sailor began to move it, even if the simulation's stops on its way. */
interface Slide {
  /** The simulation's board in the last frame. */
  seen: number;
  isUp: boolean;
  /** 0 down … 1 up. */
  way: number;
  blade: Mesh | null;
}

export function makeBoards({ race, fleet, services }: Stage): Piece | null {
  if (!race.cls.board) return null;
  const hasOwn = race.cls.model === 'optimist';
  const geometry = new BoxGeometry(...BLADE.size);
  const material = withSkyFill(new MeshStandardMaterial({ color: 0xf4fbfc, roughness: 0.35 }));
  const slides = new Map<string, Slide>();

  function slideOf(boat: FleetBoat, board: number): Slide {
    const { id } = boat.info;
    let slide = slides.get(id);
    if (!slide) {
      const isUp = board > 0.5;
      slide = { seen: board, isUp, way: isUp ? 1 : 0, blade: hasOwn ? null : hang(boat) };
      slides.set(id, slide);
    }
    return slide;
  }

  function hang(boat: FleetBoat): Mesh {
    const blade = new Mesh(geometry, material);
    blade.name = 'board';
    blade.userData.boatId = boat.info.id;
    blade.position.set(...BLADE.at);
    boat.att.add(blade);
    fleet.pool.take(blade);
    return blade;
  }

  services.boardVis = (id) => smooth(0, 1, slides.get(id)?.way ?? 0);

  return {
    frame({ boats, me }, dt) {
      for (const { id, kind, st } of boats) {
        const boat = kind === 'rec' ? null : fleet.get(id);
        if (!boat) continue;
        const slide = slideOf(boat, st.board);
        const moved = st.board - slide.seen;
        slide.seen = st.board;
        if (Math.abs(moved) > STILL && moved > 0 !== slide.isUp) {
          slide.isUp = moved > 0;
          services.crewAct?.(id, 'board');
          if (id === me.id) services.boardEvt = { up: slide.isUp, at: performance.now() };
        }
        const step = dt / SLIDE_S;
        slide.way = slide.isUp ? Math.min(1, slide.way + step) : Math.max(0, slide.way - step);
        lift(boat, slide);
      }
    },
    dispose() {
      for (const { blade } of slides.values()) {
        if (!blade) continue;
        fleet.pool.release(blade);
        blade.removeFromParent();
      }
      geometry.dispose();
      material.dispose();
    },
  };
}

function lift({ hi }: FleetBoat, { way, blade }: Slide): void {
  const up = smooth(0, 1, way);
  if (blade) blade.position.y = BLADE.at[1] + BLADE.rise * up;
  if (!hi) return;
  hi.board.position.y = OPTIMIST.board + OPTIMIST.rise * up;
  hi.boardGrip.position.y = OPTIMIST.grip + OPTIMIST.rise * up;
}
