import { tryAgain } from '#base/tryagain';
import type { RaceBoard } from '#broadcast/board';
import type { Api } from '#session/api';
import { readBoard } from './feed/readboard';

const EVERY_MS = 1000;
const TIMEOUT_MS = 10_000;

interface FeedOptions {
  api: Pick<Api, 'json'>;
  /** The moment to ask about. */
  at: () => number;
  /** The viewer's name for a boat. */
  nameOf: (id: string) => string | null;
}

/** Keeps the newest board at hand. While the service is silent or talks nonsense, the last good one stays. */
export class BoardFeed {
  board: RaceBoard | null = null;
  training = false;
  private askedAt = Number.NaN;

  constructor(private readonly options: FeedOptions) {}

  /** Reads boards for the rest of the page's life. */
  async start(): Promise<void> {
    for (;;) {
      await new Promise((waited) => setTimeout(waited, EVERY_MS));
      const isPaused = Math.round(this.options.at()) === this.askedAt;
      if (!isPaused && !document.hidden) await this.read();
    }
  }

  /** Reads until there is a first board, or none to be had. */
  first(): Promise<void> {
    return tryAgain(() => this.ask()).catch(() => {});
  }

  async read(): Promise<void> {
    // The next second brings another chance.
    await this.ask().catch(() => {});
  }

  private async ask(): Promise<void> {
    const { api, at, nameOf } = this.options;
    const moment = Math.round(at());
    const path = `/board?at=${moment}`;
    const answer = readBoard(await api.json(path, { cache: false, timeoutMs: TIMEOUT_MS }), nameOf);
    if (!answer) throw new SyntaxError('The answer is no board.');
    this.board = answer.board;
    this.training = answer.training;
    this.askedAt = moment;
  }
}
