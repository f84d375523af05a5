import { finiteNumber } from '#base/numbers';
import { speedFactor } from '#base/units';
import type { Api } from '#session/api';
import { readSometime } from '#session/api/sometime';
import type { ClipManoeuvre } from './manoeuvres';

const TIMEOUT_MS = 30_000;
const MPS_PER_KNOT = 1 / speedFactor('kn');

type Report = ReadonlyMap<string, readonly ClipManoeuvre[]>;

/** The session's debrief, read once. Not every session has one, and not everybody may read it. */
export class Debrief {
  isLoading = false;
  private report: Report | null = null;
  private isAsked = false;

  constructor(private readonly api: Pick<Api, 'json'>) {}

  async load(): Promise<void> {
    if (this.isAsked) return;
    this.isAsked = this.isLoading = true;
    const answer = await readSometime(this.api, '/debrief', { timeoutMs: TIMEOUT_MS });
    this.report = parseDebrief(answer);
    this.isLoading = false;
  }

  /** A boat's manoeuvres in time order; null where it tells of none. */
  of(boat: string): readonly ClipManoeuvre[] | null {
    return this.report?.get(boat) ?? null;
  }
}

/** Each boat's manoeuvres by its id. Left out are manoeuvres without a moment, and boats without any. */
export function parseDebrief(answer: unknown): Report {
  const lists = Object.entries(recordOf(recordOf(answer).boats)).map(([boat, row]) => {
    const { list } = recordOf(recordOf(row).tacks);
    const all = Array.isArray(list) ? list.flatMap((entry) => manoeuvreOf(recordOf(entry)) ?? []) : [];
    return [boat, all.sort((a, b) => a.t - b.t)] as const;
  });
  return new Map(lists.filter(([, all]) => all.length));
}

function manoeuvreOf({ t_ms, kind, loss_m, metrics }: Row): ClipManoeuvre | null {
  const t = finiteNumber(t_ms);
  if (t === null) return null;
  const { censored, recovery_s, retention, pre_kn } = recordOf(metrics);
  const recovery = censored ? null : finiteNumber(recovery_s);
  const kept = finiteNumber(retention);
  const approach = finiteNumber(pre_kn);
  return {
    t,
    kind: kind === 'tack' || kind === 'gybe' ? kind : 'turn',
    lossM: finiteNumber(loss_m),
    lastsMs: recovery !== null && recovery > 0 ? recovery * 1000 : null,
    slowestMps: kept !== null && approach !== null ? kept * approach * MPS_PER_KNOT : null,
  };
}

type Row = Record<string, unknown>;

function recordOf(value: unknown): Row {
  return typeof value === 'object' && value !== null ? (value as Row) : {};
}
