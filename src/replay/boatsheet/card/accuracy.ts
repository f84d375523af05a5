import { finiteNumber } from '#base/numbers';
import type { Api } from '#session/api';
import { t } from '#texts/lang';
import { timeText } from '../../chrome/times';
import { type Cell, MISSING } from './values';

/** How well one boat's position is known, as the service tells. */
export interface AccuracyEntry {
  /** Metres. */
  sigma_m?: number | null;
  /** How the position was found. */
  algo?: string | null;
  /** The fix that this is about. */
  t_ms?: number | null;
}

type Answer = Readonly<Record<string, AccuracyEntry>>;

/** One answer serves this much of the recording, ms. */
const BUCKET_MS = 5000;
const MOST_KEPT = 200;
/** A fix further off than this is named by its time, ms. */
const NEAR_MS = 10_000;

const METHODS: ReadonlyMap<string, () => string> = new Map([
  ['ppk-upload-v1', () => t('precise (PPK)')],
  ['litpos-diff-v1', () => t('corrected (differential)')],
  ['phone-gps-v1', () => t('live GPS, smoothed')],
  ['phone-gps-v2', () => t('live GPS, smoothed')],
  ['phone-raw', () => t('live GPS')],
  ['spp-v1', () => t('raw GNSS, no base')],
]);

/** The positions' accuracy around the playhead, read as it is asked for, one answer at a time. */
export class Accuracy {
  private readonly answers = new Map<number, Answer>();
  private isReading = false;

  constructor(private readonly api: Pick<Api, 'json'>) {}

  /** Null while it is on its way. */
  cellAt(boat: string, at: number): Cell | null {
    const entry = this.entryAt(boat, at);
    if (entry === undefined) return null;
    const { value, words } = accWords(entry, at);
    return value === MISSING ? { label: t('position'), value, why: words } : { label: words, value };
  }

  /** Undefined while it is on its way; null where the boat has no fix. */
  entryAt(boat: string, at: number): AccuracyEntry | null | undefined {
    const bucket = Math.round(at / BUCKET_MS) * BUCKET_MS;
    const answer = this.answers.get(bucket);
    if (!answer) {
      void this.read(bucket);
      return undefined;
    }
    return (Object.hasOwn(answer, boat) && answer[boat]) || null;
  }

  private async read(bucket: number): Promise<void> {
    if (this.isReading) return;
    this.isReading = true;
    const read = this.api.json<{ accuracy?: Answer } | null>(`/accuracy-at?at=${bucket}`, { cache: false });
    const answer = await read.catch(() => null);
    this.isReading = false;
    this.answers.set(bucket, answer?.accuracy ?? {});
    if (this.answers.size > MOST_KEPT) this.answers.delete(this.answers.keys().next().value!);
  }
}

export function accWords(
  entry: AccuracyEntry | null | undefined,
  at: number,
): { value: string; words: string } {
  if (!entry) return { value: MISSING, words: t('no fix near this moment') };
  const sigma = finiteNumber(entry.sigma_m);
  const fix = finiteNumber(entry.t_ms);
  const method = entry.algo ? (METHODS.get(entry.algo)?.() ?? entry.algo) : t('position');
  let words = sigma === null ? `${method}, ${t('accuracy not measured')}` : method;
  if (fix !== null && Math.abs(fix - at) > NEAR_MS) {
    words += ` · ${t('fix {time}', { time: timeText(fix, { sec: true }) })}`;
  }
  return { value: sigma === null ? MISSING : distance(sigma), words };
}

export function distance(metres: number): string {
  return metres < 1 ? `±${Math.round(metres * 100)} cm` : `±${metres.toFixed(1)} m`;
}
