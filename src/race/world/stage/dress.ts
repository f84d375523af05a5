import { type Material, Mesh, type MeshStandardMaterial } from 'three';
import { MARK_SIZE, PIN_SIZE } from '#race/sim/marks';
import type { Race } from '#race/sim/race';
import type { Fleet, FleetBoat } from '#world/fleet/boats';
import { ghostBoat, type LabelledGhost, markBoat } from '../piece';
import './labels.css';

/** Metres that a mark's model is high. */
const MARK_MODEL = 1.8;
const GHOST_OPACITY = 0.38;
/** The sail's colour band that shows who sails. */
const ACCENT_BAND = 2;

/** Makes the fleet's boats look like what they are in this race. */
export function dressFleet(
  fleet: Fleet,
  { boats, cls }: Race,
  ghosts: readonly LabelledGhost[],
  markIds: readonly string[],
): void {
  for (const { id, kind } of boats) {
    const boat = fleet.get(id);
    if (!boat) continue;
    if (kind === 'rec') boat.label.classList.add('rec');
    else showAccent(boat);
  }
  ghosts.forEach((_, i) => {
    const boat = fleet.get(ghostBoat(i));
    if (boat) turnIntoGhost(boat);
  });
  for (const id of markIds) {
    const { height } = id === 'pin' ? PIN_SIZE : MARK_SIZE[cls.id];
    fleet.get(markBoat(id))?.root.scale.setScalar(height / MARK_MODEL);
  }
}

function showAccent({ bands, info, proc }: FleetBoat): void {
  // Seen from near, its sail has no bands, and one would come and go with the distance.
  if (proc) return;
  const band = bands[ACCENT_BAND];
  if (band instanceof Mesh && info.accent) (band.material as MeshStandardMaterial).color.set(info.accent);
}

function turnIntoGhost(boat: FleetBoat): void {
  boat.proc = false;
  boat.label.classList.add('ghost');
  if (boat.vane) boat.vane.visible = false;
  boat.model.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    // It would cut a hole into the water that is now seen through the hull.
    if (part.name === 'lid') part.visible = false;
    const material = part.material as Material;
    material.transparent = material.forceSinglePass = true;
    material.opacity = GHOST_OPACITY;
    material.depthWrite = false;
  });
}
