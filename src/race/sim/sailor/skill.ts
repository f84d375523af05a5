/*
 * Keeps one row of sailing parameters for each AI level and hands out the row for a level's name.
 */
import type { AiLevel, AiSkill } from '../types';

// biome-ignore format: a table
const SKILL: Readonly<Record<AiLevel, AiSkill>> = {
  easy:   { noise: 5,   trim: 0.1,   hike: 0.18, shift: 99,  lay: 6, late: [1, 3.5],   cool: 30, avoid: 1,    look: 5, perf: 0.75 },
  medium: { noise: 3,   trim: 0.07,  hike: 0.12, shift: 4.5, lay: 4, late: [0.5, 2],   cool: 18, avoid: 1.25, look: 7, perf: 0.85 },
  hard:   { noise: 1.5, trim: 0.025, hike: 0.04, shift: 3,   lay: 2, late: [0.4, 1.2], cool: 12, avoid: 1.4,  look: 8, perf: 0.93 },
};

/** An unknown level sails as a medium one. */
export function skillOf(level: string): AiSkill {
  // Only the table's own keys count, so an inherited name such as 'toString' gets the medium row,
  // not a function.
  return Object.hasOwn(SKILL, level) ? SKILL[level as AiLevel] : SKILL.medium;
}
