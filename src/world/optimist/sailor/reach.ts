/*
 * Poses a figure's arms and legs and runs the tiller extension and the sheet to its hands. The hip
 * and chest frames are composed first; each limb then brings its root and target into the figure's
 * frame, has `ik` find the joint and lays its bones along the two stretches. The rods are fitted
 * in the boat's frame, so a hand goes through the figure's matrix only after its arm is placed.
 * The limbs share scratch vectors, so each must be finished before the next begins.
 */
import { Matrix4, Vector3 } from 'three';
import { BLOCK_AT, STEER_Z, TILLER_L, TILLER_Y } from '../hull/fittings';
import { SOLE_Y } from '../hull/lines';
import { aim } from '../parts/rod';
import { MAST } from '../sail/plan';
import type { SailorFigure, SailorParts, SailorsBoat } from '../types';
import { ik, LIMB } from './limbs';

/** Where the sheet leaves the boom, in the sail pivot's frame. */
const BOOM_BLOCK = { y: 0.385, z: -1.45 };
const SHEET_SAG = 0.07;
/** The sheet's tail bends over the knees; straight to the hand it would cut through them. */
const OVER_KNEES = { inboard: 0.25, lift: 0.12 };

const HIP = { x: -0.02, apart: 0.075 };
const SHOULDER = { y: 0.22, apart: 0.115 };
const BLOCK = new Vector3(...BLOCK_AT);

/**
 * Directions in the figure's frame toward which the joints bend. They need no unit length, as `ik`
 * drops the part along the limb and normalises the rest, but one parallel to its limb would leave
 * no side to bend to.
 */
const POLE = {
  knee: new Vector3(0.2, 1, 0.3),
  tillerElbow: new Vector3(0.6, -1, -0.5),
  sheetElbow: new Vector3(0.5, -1, 0.35),
};

const scratchHips = new Matrix4();
const scratchChest = new Matrix4();
const scratchRoot = new Vector3();
const scratchJoint = new Vector3();
const scratchTarget = new Vector3();
const scratchTiller = new Vector3();
const scratchBoom = new Vector3();
const scratchSag = new Vector3();

/** What the hands and feet have to do this moment. */
interface Reach {
  boom: number;
  rudder: number;
  /** The sheet hand, 0 eased to 1 hauled in. */
  pull: number;
  /** The hands' and feet's spread from the body, 0..1. */
  spread: number;
  w01: number;
  t: number;
}

/** Feet to the floor, hands to tiller and sheet, for a figure whose body is posed already. */
export function reachOut(boat: SailorsBoat, helm: SailorFigure, reach: Reach): void {
  const { hips, abd, chest } = helm.userData;
  // Three would refresh these matrices only when rendering, so without this the limbs would reach
  // from the body's previous pose.
  helm.updateMatrix();
  hips.updateMatrix();
  abd.updateMatrix();
  chest.updateMatrix();
  scratchHips.copy(hips.matrix);
  scratchChest.multiplyMatrices(hips.matrix, abd.matrix).multiply(chest.matrix);

  placeLeg(helm, 1, reach);
  placeLeg(helm, -1, reach);
  holdTiller(boat, helm, reach);
  holdSheet(boat, helm, reach);
}

function placeLeg(helm: SailorFigure, end: 1 | -1, { w01, t, spread }: Reach): void {
  const parts = helm.userData;
  const { limbs } = parts;
  const isFore = end > 0;
  const dz = HIP.apart * end;
  const hip = scratchRoot.set(HIP.x, 0, dz).applyMatrix4(scratchHips);
  // The floor's height is the boat's, so the figure's own height is taken off to keep the feet on
  // the floor.
  const foot = scratchTarget.set(
    (-0.45 + 0.04 * w01) * (0.35 + 0.65 * spread),
    SOLE_Y + 0.03 - helm.position.y,
    0.6 * dz + 0.16,
  );
  // Never quite straight, and never quite still.
  const longest = (LIMB.thigh + LIMB.shin) * (0.965 - 0.01 * w01 * Math.sin(2.3 * t + 20 * dz));
  const distance = foot.distanceTo(hip);
  // In no wind the limit is 0.68 × 0.965 = 0.656 m, short of the 0.679 m that `ik` allows, so the
  // knee keeps a bend.
  if (distance > longest) foot.lerpVectors(hip, foot, longest / distance);

  // This may move `foot` as well, so the shin and boot below use the point really reached.
  const knee = ik(hip, foot, LIMB.thigh, LIMB.shin, POLE.knee, scratchJoint);
  aim(isFore ? limbs.thighF : limbs.thighA, hip, knee);
  aim(isFore ? limbs.shinF : limbs.shinA, knee, foot);
  const boot = isFore ? parts.bootF : parts.bootA;
  boot.position.set(foot.x - 0.05, foot.y + 0.008, foot.z);
}

function holdTiller(boat: SailorsBoat, helm: SailorFigure, { rudder, spread }: Reach): void {
  const { limbs, handA } = helm.userData;
  const travel = TILLER_L * Math.sin(rudder);
  const hand = scratchTarget.set(-0.2 * spread, 0, -0.06).applyMatrix4(scratchChest);
  // `travel` is measured across the boat; the scale's sign turns it into the figure's frame, which
  // is mirrored on one side.
  hand.x += 0.7 * travel * helm.scale.x;
  const shoulder = scratchRoot.set(0, SHOULDER.y, -SHOULDER.apart).applyMatrix4(scratchChest);
  placeArm(shoulder, hand, POLE.tillerElbow, limbs.upperA, limbs.foreA, handA);

  const tiller = scratchTiller.set(travel, TILLER_Y, STEER_Z + TILLER_L * Math.cos(rudder));
  // From here on `hand` is in the boat's frame, too late for placing the arm.
  boat.fit(boat.ext, tiller, hand.applyMatrix4(helm.matrix));
}

function holdSheet(boat: SailorsBoat, helm: SailorFigure, { boom, pull, spread }: Reach): void {
  const { limbs, handF } = helm.userData;
  const shoulder = scratchRoot.set(0, SHOULDER.y, SHOULDER.apart - 0.035 * pull).applyMatrix4(scratchChest);
  const hand = scratchTarget
    .set((-0.25 + 0.08 * pull) * spread, 0.05 - 0.04 * pull, 0.21 - 0.11 * pull)
    .applyMatrix4(scratchChest);
  placeArm(shoulder, hand, POLE.sheetElbow, limbs.upperF, limbs.foreF, handF);
  hand.applyMatrix4(helm.matrix);

  // The offset along the boom is negative, so at angle 0 the point lies 1.45 m aft of the mast,
  // and a positive angle swings it to negative x.
  const onBoom = scratchBoom.set(
    MAST[0] + BOOM_BLOCK.z * Math.sin(boom),
    MAST[1] + BOOM_BLOCK.y,
    MAST[2] + BOOM_BLOCK.z * Math.cos(boom),
  );
  // Starting halfway, the bend moves to a quarter of its distance from the centreline. It rises by
  // 0.05 m with the sheet eased and by 0.12 m hauled in; a pump can take `pull` past 1, where the
  // sag stays at 0.
  const sag = scratchSag.lerpVectors(BLOCK, hand, 0.5);
  sag.x *= OVER_KNEES.inboard;
  sag.y += OVER_KNEES.lift - SHEET_SAG * Math.max(0, 1 - pull);
  boat.fit(boat.sheetA, onBoom, BLOCK);
  boat.fit(boat.sheetB, BLOCK, sag);
  boat.fit(boat.sheetC, sag, hand);
}

/** Moves `hand` to where the arm can reach it. */
function placeArm(
  shoulder: Vector3,
  hand: Vector3,
  pole: Vector3,
  upper: SailorParts['limbs']['upperA'],
  fore: SailorParts['limbs']['foreA'],
  palm: SailorParts['handA'],
): void {
  const elbow = ik(shoulder, hand, LIMB.upper, LIMB.fore, pole, scratchJoint);
  aim(upper, shoulder, elbow);
  aim(fore, elbow, hand);
  aim(palm, elbow, hand);
  // Set last, since the palm shares the forearm's direction but sits at its far end.
  palm.position.copy(hand);
}
