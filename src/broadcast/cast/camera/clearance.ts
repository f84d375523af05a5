import { smooth } from '#base/numbers';
import type { CameraPose, RigScene } from './rigs';

/** So high nothing ashore is in the way, metres. */
const OVER_ALL = 60;
/** A camera that would stand ashore comes nearer, by these shares of its distance; there must be water behind it too,
 *  as trees lean over the shore. */
const NEARER = [1, 0.8, 0.6, 0.45, 0.3];
const BEHIND = 1.15;
/** Nearer to a boat than `over` boat lengths the camera is `spare` metres above its mast; beyond `free` it needn't be. */
const MAST = { over: 1.5, free: 3, spare: 1.5 };

/** Takes a wanted pose off the shore, and out of the sails. */
export function keepClear(scene: RigScene, pose: CameraPose): void {
  if (pose.pos.y > OVER_ALL) return;
  stayOnWater(scene, pose);
  stayOverMasts(scene, pose);
}

function stayOnWater({ isWater }: RigScene, { pos, look }: CameraPose): void {
  if (!isWater) return;
  const x = pos.x - look.x;
  const z = pos.z - look.z;
  for (const share of NEARER) {
    if (!isWater(look.x + BEHIND * share * x, look.z + BEHIND * share * z)) continue;
    pos.x = look.x + share * x;
    pos.z = look.z + share * z;
    return;
  }
  pos.y = OVER_ALL;
}

function stayOverMasts({ boats }: RigScene, { pos }: CameraPose): void {
  for (const { visible, length, mastTop, root } of boats.values()) {
    if (!visible) continue;
    const away = Math.hypot(root.position.x - pos.x, root.position.z - pos.z);
    const nearness = smooth(MAST.free * length, MAST.over * length, away);
    pos.y = Math.max(pos.y, nearness * (mastTop.y + MAST.spare));
  }
}
