import type { BoatClass, BoatState } from '#race/sim/types';

const DEG = Math.PI / 180;
/** Progress of a righting at which the sailor has swum round to the centreboard. */
const AT_BOARD = 0.3;
/** Metres: off the gunwale beside the sail, off the transom, and from the centreline where the board is in reach. */
const OFF = { beside: 0.7, astern: 0.6, atBoard: 0.75 };

/** Whether a capsized boat's sailor swims. An Optimist is righted from the water. */
export function isInWater({ capsized, recPhase }: BoatState, { model }: Pick<BoatClass, 'model'>): boolean {
  return capsized > 0 && (recPhase !== 'board' || model === 'optimist');
}

/** Where they are: from beside the sail round the stern to the boat's bottom. */
export function swimmerAt(
  { x, z, hdg, heel, rec }: BoatState,
  { length, beam }: Pick<BoatClass, 'length' | 'beam'>,
  result: { x: number; z: number },
): { x: number; z: number } {
  const side = heel < 0 ? -1 : 1;
  const way = Math.PI * Math.min(1, (rec ?? 0) / AT_BOARD);
  const across = side * Math.cos(way) * (way < Math.PI / 2 ? beam / 2 + OFF.beside : OFF.atBoard);
  const along = -Math.sin(way) * (length / 2 + OFF.astern);
  const [sin, cos] = [Math.sin(hdg * DEG), Math.cos(hdg * DEG)];
  result.x = x + across * cos + along * sin;
  result.z = z + across * sin - along * cos;
  return result;
}
