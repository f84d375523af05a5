import { activityAt } from '#session/activity';
import { isStation } from '#session/roster/boattypes';
import type { Pose, RosterEntry } from '#session/types';
import { t } from '#texts/lang';
import type { ReplayPage } from '../page';

/** What the list and the card both ask of a boat at the playhead. */

const DOINGS: ReadonlyMap<string, () => string> = new Map([
  ['towing', () => t('towed')],
  ['transit', () => t('in transit')],
  ['carried', () => t('carried')],
  ['shore', () => t('ashore')],
  ['buoy', () => t('placed as a mark')],
  ['race', () => t('racing')],
  ['speed_test', () => t('speed test')],
  ['handling', () => t('phone handled')],
]);

/** Marks and those who mind them: they do not sail, and are listed apart. */
export function isFixed(info: RosterEntry): boolean {
  return info.role === 'buoy' || isStation(info);
}

/** Where a boat is now, also while it is not drawn. */
export function poseOf(
  { fleet, tracks, clock }: Pick<ReplayPage, 'fleet' | 'tracks' | 'clock'>,
  id: string,
): Pose | null {
  return fleet.get(id)?.s ?? tracks.sample(id, clock.t);
}

/** As drawn where it is drawn, so that the number and the picture agree. */
export function heelOf({ fleet }: Pick<ReplayPage, 'fleet'>, id: string, pose: Pose): number {
  const boat = fleet.get(id);
  return boat?.s ? boat.heel : pose.heel;
}

export function doing(
  { activity, clock }: Pick<ReplayPage, 'activity' | 'clock'>,
  { id, role }: RosterEntry,
): string {
  const piece = activityAt(activity, id, clock.t);
  const words = piece && piece.source !== 'default' && DOINGS.get(piece.kind);
  if (words) return words();
  return role === 'buoy' ? t('mark') : t('on the water');
}
