/*
 * Turns a manoeuvre into the texts that the panel shows: a heading with its kind and time, and a
 * list of facts that leaves out whatever is unknown.
 */
import type { Units } from '#base/units';
import type { ManoeuvreKind } from '#session/manoeuvres';
import { capital, t } from '#texts/lang';
import { timeOf } from '../clips/times';
import type { ClipManoeuvre } from './manoeuvres';

/**
 * Functions, so that each text is looked up when it is needed and not once at load.
 */
const KINDS: Record<ManoeuvreKind, () => string> = {
  tack: () => capital(t('tack')),
  gybe: () => t('Gybe'),
  turn: () => t('Turn'),
};
/** Below this, tenths of a metre tell something. */
const SHORT_M = 10;
/**
 * Anything smaller would print as 0.0 m.
 */
const NOTHING_M = 0.05;

/** "Tack 15:28:01" */
export function headOf({ kind, t }: ClipManoeuvre): string {
  return `${KINDS[kind]()} ${timeOf(t)}`;
}

/** What is known of it, the most telling first. */
export function factsOf({ lastsMs, lossM, slowestMps }: ClipManoeuvre, units: Units): string[] {
  const facts: string[] = [];
  if (lastsMs) facts.push(t('{s} s', { s: (lastsMs / 1000).toFixed(1) }));
  if (lossM !== null) facts.push(t('lost {d}', { d: lossText(lossM, units) }));
  // Unlike a plain truth test, this keeps a slowest speed of 0.
  if (typeof slowestMps === 'number') {
    facts.push(t('min speed {v}', { v: `${units.speed(slowestMps)} ${units.speedUnit}` }));
  }
  return facts;
}

function lossText(metres: number, units: Units): string {
  if (metres < NOTHING_M) return '0 m';
  return metres < SHORT_M ? `${metres.toFixed(1)} m` : units.dist(metres);
}
