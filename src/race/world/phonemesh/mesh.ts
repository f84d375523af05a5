/*
 * Builds a phone from a few simple meshes: body, lit screen, clear case and clamp, the lite form
 * going without the case and the clamp's ball. The screen shows the canvas of the given `hud` as a
 * texture. The caller runs `update` to redraw and upload it when needed, and `dispose` at the end;
 * both hang on the group's `userData`.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  CanvasTexture,
  CylinderGeometry,
  ExtrudeGeometry,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
  SphereGeometry,
  SRGBColorSpace,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { PhoneScreen } from '../piece';
import { roundedRect } from './outline';

/** Metres. */
const PHONE = { w: 0.078, h: 0.16, d: 0.0085, r: 0.009 };
const SCREEN = { inset: 0.005, fromEnds: 0.004, proud: 0.0003 };
const CASE = { more: 0.004, r: 0.002, behind: 0.0015, deeper: 0.0025, window: 0.001, windowR: 0.004 };
const CLAMP = { jaw: 0.007, jawH: 0.034, jawD: 0.008, jawBack: 0.002, barW: 0.018, barH: 0.026, barD: 0.005 };
const STEM = { from: 0.006, to: 0.007, length: 0.03, z: -0.022 };
const BALL = { r: 0.0095, z: -0.04 };
const ANISOTROPY = 4;

interface PhoneMesh extends Group {
  userData: {
    screen: Mesh;
    texture: CanvasTexture;
    /** Brings the newest picture onto the screen; monotonic ms. */
    update(nowMs: number): void;
    dispose(): void;
  };
}

/** A phone in a clamp, of its true size: the screen looks along +z from the middle of the back, and +y is up. */
export function makePhoneMesh(hud: PhoneScreen, { lite = false } = {}): PhoneMesh {
  const { w, h, d, r } = PHONE;
  const group = new Group() as PhoneMesh;
  group.name = 'phone';
  const add = (geometry: BufferGeometry, material: Material, z = 0): Mesh => {
    const mesh = new Mesh(geometry, material);
    mesh.position.z = z;
    group.add(mesh);
    return mesh;
  };

  const body = new MeshStandardMaterial({ color: 0x0c0d0f, roughness: 0.4, metalness: 0.35 });
  const outline = { depth: d, bevelEnabled: false, curveSegments: lite ? 1 : 3 };
  // Extrusion runs from z = 0 to `d`, so the back lies at z = 0 and every other part is placed
  // from there.
  add(new ExtrudeGeometry(roundedRect(w, h, r), outline), body);

  const texture = new CanvasTexture(hud.canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = ANISOTROPY;
  const glass = new MeshBasicMaterial({ map: texture, toneMapped: false, fog: false });
  const screenW = w - SCREEN.inset;
  // Keeps the canvas's proportions unless that is too tall: 540 by 1170 px would need 0.073 * 1170
  // / 540 = 0.158 m, so it is cut to 0.156 m and the picture is slightly squeezed.
  const screenH = Math.min((screenW * hud.canvas.height) / hud.canvas.width, h - SCREEN.fromEnds);
  // Lifted 0.3 mm off the front, or the two faces would flicker through each other.
  const screen = add(new PlaneGeometry(screenW, screenH), glass, d + SCREEN.proud);
  screen.name = 'phoneScreen';

  if (!lite) {
    const clear = new MeshStandardMaterial({
      color: 0xc4d4e0,
      roughness: 0.2,
      transparent: true,
      opacity: 0.3,
      depthWrite: false,
    });
    const shape = roundedRect(w + CASE.more, h + CASE.more, r + CASE.r);
    // The hole leaves the screen uncovered, with half a millimetre to spare on each side.
    shape.holes.push(roundedRect(screenW + CASE.window, screenH + CASE.window, CASE.windowR));
    const rim = { depth: d + CASE.deeper, bevelEnabled: false, curveSegments: 2 };
    // The case reaches from 1.5 mm behind the back to 1 mm beyond the front: 0.0085 + 0.0025 -
    // 0.0015 = 0.0095.
    add(new ExtrudeGeometry(shape, rim), clear, -CASE.behind);
  }
  const plastic = new MeshStandardMaterial({ color: 0x2b2e31, roughness: 0.7, metalness: 0.1 });
  add(clampGeometry(lite), plastic);

  // Below the versions a screen counts from 0, so the first `update` uploads even if nothing was
  // drawn.
  let uploaded = -1;
  group.userData = {
    screen,
    texture,
    update(nowMs) {
      // Drawing comes first, so that a picture made now is uploaded in this same call. A version
      // raised elsewhere is noticed too.
      if (hud.due(nowMs)) hud.draw(hud.data, nowMs);
      if (hud.version === uploaded) return;
      uploaded = hud.version;
      texture.needsUpdate = true;
    },
    dispose() {
      texture.dispose();
      // Counts on every child being a mesh with a single material; anything else added to the
      // group would break this loop.
      for (const { geometry, material } of group.children as Mesh[]) {
        geometry.dispose();
        (material as Material).dispose();
      }
    },
  };
  return group;
}

function clampGeometry(lite: boolean): BufferGeometry {
  const { w, d } = PHONE;
  // The jaws' inner faces touch the sides: at 0.039 m on the bare phone, and at 0.041 m with the
  // case on.
  const jawX = (w + CLAMP.jaw) / 2 + (lite ? 0 : CASE.more / 2);
  const jaw = (side: number) =>
    new BoxGeometry(CLAMP.jaw, CLAMP.jawH, d + CLAMP.jawD).translate(side * jawX, 0, d / 2 - CLAMP.jawBack);
  const bar = new BoxGeometry(w + CLAMP.barW, CLAMP.barH, CLAMP.barD);
  const stem = new CylinderGeometry(STEM.from, STEM.to, STEM.length, lite ? 6 : 8);
  const parts: BufferGeometry[] = [jaw(-1), jaw(1), bar.translate(0, 0, lite ? -0.0045 : -0.006)];
  // A cylinder stands along y, so it is laid along z before being moved behind the phone.
  parts.push(stem.rotateX(Math.PI / 2).translate(0, 0, STEM.z));
  if (!lite) parts.push(new SphereGeometry(BALL.r, 8, 4).translate(0, 0, BALL.z));
  // Merging needs the same attributes in all parts, and all or none indexed, which these three.js
  // shapes fulfil. The clamp is then a single mesh.
  return mergeGeometries(parts);
}
