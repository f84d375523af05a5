import type { PerspectiveCamera, Vector3 } from 'three';
import type { ShotKind } from '../../director/types';
import { isCompetitor } from '../../objects';

/** What it takes of a boat to size it. */
interface SizedBoat {
  info: { id: string; role: string };
  visible: boolean;
  length: number;
  root: { position: Vector3; scale: Vector3 };
}

/** Boats are drawn no shorter than this in shots from afar, CSS px. */
const LEAST_PX: Partial<Record<ShotKind, number>> = { WIDE: 30, START: 26, FINISH: 26, MARK: 24 };
const OTHERS_SHARE = 0.6;
const MOST = 10;
/** Grown boats keep off each other: at most this share of the way to the next one. */
const OF_GAP = 0.45;
const USUAL_LENGTH = 3;
const EASE_S = 0.6;

/** Lets boats grow with their distance, so that they are seen from afar. */
export class Sizes {
  private readonly sized = new WeakSet<object>();

  update(
    boats: ReadonlyMap<string, SizedBoat>,
    kind: ShotKind,
    camera: PerspectiveCamera,
    height: number,
    dt: number,
  ): void {
    const least = LEAST_PX[kind] ?? 0;
    const share = 1 - Math.exp(-dt / EASE_S);
    for (const boat of boats.values()) {
      if (!boat.visible) continue;
      const size = least ? sizeOf(boat, boats, least, camera, height) : 1;
      const { scale } = boat.root;
      const isNew = kind === 'ONBOARD' || !this.sized.has(boat);
      scale.setScalar(isNew ? size : scale.x + (size - scale.x) * share);
      this.sized.add(boat);
    }
  }
}

function sizeOf(
  { info, root, length }: SizedBoat,
  boats: ReadonlyMap<string, SizedBoat>,
  least: number,
  camera: PerspectiveCamera,
  height: number,
): number {
  const metres = length || USUAL_LENGTH;
  const wanted = isCompetitor(info.role) ? least : Math.round(OTHERS_SHARE * least);
  const distance = Math.max(1, camera.position.distanceTo(root.position));
  const pixelsPerMetre = height / (2 * distance * Math.tan((camera.fov * Math.PI) / 360));
  const size = Math.min(MOST, Math.max(1, wanted / (metres * pixelsPerMetre)));
  if (size === 1) return 1;
  let gap = Number.POSITIVE_INFINITY;
  for (const other of boats.values()) {
    if (other.info.id === info.id || !other.visible || !isCompetitor(other.info.role)) continue;
    gap = Math.min(gap, root.position.distanceToSquared(other.root.position));
  }
  return Math.max(1, Math.min(size, (OF_GAP * Math.sqrt(gap)) / metres));
}
