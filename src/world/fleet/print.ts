/*
 * Makes a boat's sail material from its nation and number, hands it to the fine levels that exist,
 * and frees the one it replaces.
 */
import type { MeshStandardMaterial } from 'three';
import { sailPrint } from '#session/roster/boatnames';
import { makeSailMaterial } from '../optimist/optimist';
import type { FleetBoat } from './types';

const TEXTURE_PX = { phone: 256, other: 512 };

/** Prints the sail of a boat's fine levels anew when it should say something else. */
export function printSail(b: FleetBoat, isPhone: boolean): void {
  const { nation, number } = sailPrint(b.info);
  const key = `${nation}|${number}`;
  if (b.sailMat && key === b.sailKey) return;
  const old = b.sailMat;
  b.sailKey = key;
  b.sailMat = makeSailMaterial(number, b.info.color, {
    nation,
    size: isPhone ? TEXTURE_PX.phone : TEXTURE_PX.other,
  });
  if (b.hi) b.hi.sail.material = b.sailMat;
  if (b.mid) b.mid.sail.material = b.sailMat;
  // Released last, when neither level refers to it any more.
  if (old) releasePrint(old);
}

export function releasePrint(print: MeshStandardMaterial): void {
  // Disposing of a material does not free its texture in three.js, so the map goes separately.
  print.map?.dispose();
  print.dispose();
}
