import { Vector3 } from 'three';
import { clamp } from '#base/numbers';
import type { FleetBoat } from '#world/fleet/boats';
import { onPicture, Standing } from '../overhead';
import type { Piece, Stage } from '../piece';
import './bubbles.css';

/** Metres over the mast, and px over the boat's name there. */
const ABOVE = { mast: 0.5, name: 28 };
/** Where the player's own bubble stands in the view from the helm, which shows no masthead; shares of the picture. */
const AT_HELM = { x: 0.5, y: 0.275 };
const EDGE = 1.2;
/** px; measuring every bubble would cost a page layout. */
const SIZE = { letter: 8.6, rest: 26, height: 40 };

const scratchAnchor = new Vector3();
const scratchPlace = { x: 0, y: 0 };

interface Bubble {
  box: Standing;
  /** The page's monotonic ms. */
  until: number;
  halfWidth: number;
  x: number;
  y: number;
  isShown: boolean;
}

/** What sailors call to one another. */
export function makeBubbles({ race, fleet, view, labelsEl, wishes, services }: Stage): Piece {
  const bubbles = new Map<string, Bubble>();

  services.bubble = (id, text, ms) => {
    let bubble = bubbles.get(id);
    if (!bubble) {
      const element = document.createElement('div');
      element.className = 'bubble';
      labelsEl.append(element);
      bubble = { box: new Standing(element), until: 0, halfWidth: 0, x: 0, y: 0, isShown: false };
      bubbles.set(id, bubble);
    }
    bubble.box.element.textContent = text;
    bubble.halfWidth = (SIZE.letter * text.length + SIZE.rest) / 2;
    bubble.until = performance.now() + ms;
  };

  function aim(bubble: Bubble, boat: FleetBoat): boolean {
    const { width, height } = view.size;
    if (boat.info.id === race.me.id && wishes.cam.mode === 'helm') {
      bubble.x = AT_HELM.x * width;
      bubble.y = AT_HELM.y * height;
      return true;
    }
    scratchAnchor.copy(boat.mastTop).y += ABOVE.mast;
    if (!onPicture(view, boat.att.localToWorld(scratchAnchor), EDGE, scratchPlace)) return false;
    // To be read, it must be on the picture as a whole.
    bubble.x = clamp(scratchPlace.x, bubble.halfWidth, width - bubble.halfWidth);
    bubble.y = Math.max(SIZE.height, scratchPlace.y - ABOVE.name);
    return true;
  }

  /** Moves a bubble up until it covers none of those placed before it. */
  function findRoom(bubble: Bubble): void {
    for (let under = coveredBy(bubble); under; under = coveredBy(bubble)) bubble.y = under.y - SIZE.height;
  }

  function coveredBy(bubble: Bubble): Bubble | null {
    for (const other of bubbles.values()) {
      if (other === bubble) return null;
      const isClear =
        !other.isShown ||
        Math.abs(other.x - bubble.x) >= other.halfWidth + bubble.halfWidth ||
        Math.abs(other.y - bubble.y) >= SIZE.height;
      if (!isClear) return other;
    }
    return null;
  }

  return {
    frame() {
      const now = performance.now();
      for (const [id, bubble] of bubbles) {
        const boat = now < bubble.until && fleet.get(id);
        bubble.isShown = boat ? boat.visible && aim(bubble, boat) : false;
        if (!bubble.isShown) {
          bubble.box.show(false);
          continue;
        }
        findRoom(bubble);
        bubble.box.standAt(bubble.x, bubble.y);
      }
    },
    dispose() {
      for (const { box } of bubbles.values()) box.element.remove();
    },
  };
}
