import type { Api } from './api';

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
/** A read that failed is made again after this. */
const RETRY_MS = 15_000;

/** The positions' accuracy around the playhead, read as it is asked for, one answer at a time. */
export class Accuracy {
  private readonly answers = new Map<number, Answer>();
  private isReading = false;

  constructor(private readonly api: Pick<Api, 'json'>) {}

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
    const answer = await read.catch(() => undefined);
    this.isReading = false;
    this.answers.set(bucket, answer?.accuracy ?? {});
    if (answer === undefined) setTimeout(() => this.answers.delete(bucket), RETRY_MS);
    if (this.answers.size > MOST_KEPT) this.answers.delete(this.answers.keys().next().value!);
  }
}

/** How far off a position may be. */
export function accuracyText(metres: number): string {
  return metres < 1 ? `±${Math.round(metres * 100)} cm` : `±${metres.toFixed(1)} m`;
}
