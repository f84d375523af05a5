/*
 * Makes the set of materials for one mark, with the number and caption printed into textures.
 * `lite` picks cheaper materials, mostly through `polished`, which drops the clearcoat and sheen.
 */
import {
  DoubleSide,
  type Material,
  MeshBasicMaterial,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  MeshStandardMaterial,
} from 'three';
import { fabricPrint, screenPrint, solarPrint } from './prints';

/**
 * Taken from the function's result, so `clear` alone may be null and its users must check for
 * that.
 */
export type MarkMaterials = ReturnType<typeof markMaterials>;

/**
 * Each call makes new materials, so one mark's can be disposed of without touching another's.
 */
export function markMaterials(number: string, caption: string, lite: boolean, color?: string) {
  const standard = (color: number, roughness: number, metalness = 0) =>
    new MeshStandardMaterial({ color, roughness, metalness });
  const fabric = { map: fabricPrint(number, color), roughness: 0.62 };
  const solar = { map: solarPrint(), metalness: 0.2 };
  const flag = standard(0xffd23f, 0.7);
  // The cloth is seen from both sides; `standard` has no parameter for that.
  flag.side = DoubleSide;
  return {
    fabric: polished(lite, fabric, { sheen: 0.6, sheenRoughness: 0.5, sheenColor: 0xffb08a }),
    white: polished(
      lite,
      { color: 0xf4fbfc, roughness: lite ? 0.3 : 0.18 },
      { clearcoat: 1, clearcoatRoughness: 0.08 },
    ),
    solar: polished(lite, { ...solar, roughness: lite ? 0.25 : 0.15 }, { clearcoat: 1 }),
    blue: standard(0x223a4c, 0.55),
    metal: standard(0xc9d2d8, 0.32, 0.85),
    dark: standard(0x14232e, 0.45),
    yellow: standard(0xffd23f, 0.4),
    flag,
    screen: new MeshBasicMaterial({ map: screenPrint(caption) }),
    clear: lite
      ? null
      : new MeshPhysicalMaterial({
          color: 0xffffff,
          roughness: 0.04,
          clearcoat: 1,
          transparent: true,
          opacity: 0.22,
          depthWrite: false,
        }),
  } satisfies Record<string, Material | null>;
}

/** With its shine in the full build, plain in the lite one. */
export function polished(
  lite: boolean,
  plain: MeshPhysicalMaterialParameters,
  shine: MeshPhysicalMaterialParameters,
): MeshStandardMaterial {
  // Physical extends standard, so callers can treat both alike. Where both sets name a property,
  // `shine` wins.
  return lite ? new MeshStandardMaterial(plain) : new MeshPhysicalMaterial({ ...plain, ...shine });
}
