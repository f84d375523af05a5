import type { Say } from '#account/change';
import { toast } from '../chrome/toast';

const DOUBT_MS = 10_000;

/** Has writes about one thing follow one another: the service keeps the last to arrive, which must be the last made.
 *  While any is under way, the browser asks before it leaves the page. */
export class Turns {
  private readonly last = new Map<string, Promise<unknown>>();
  /** What the viewer was told about writes whose answer was lost, until it is known whether they arrived. */
  private readonly doubts = new Map<string, string>();

  take<Result>(thing: string, write: (say: Say) => Promise<Result>): Promise<Result> {
    const doubt = this.doubts.get(thing);
    // This write has to wait until it is known what became of an earlier one: the viewer is told again.
    if (doubt) toast(doubt, DOUBT_MS);
    const say = (text: string) => {
      this.doubts.set(thing, text);
      return toast(text, DOUBT_MS);
    };
    const known = () => void this.doubts.delete(thing);
    const turn = (this.last.get(thing) ?? Promise.resolve()).then(() => write(say).finally(known));
    const end = () => this.end(thing, ended);
    const ended: Promise<void> = turn.then(end, end);
    if (!this.last.size) window.addEventListener('beforeunload', askFirst);
    this.last.set(thing, ended);
    return turn;
  }

  /** Resolves when nothing is under way. */
  async allEnded(): Promise<void> {
    while (this.last.size) await Promise.all(this.last.values());
  }

  private end(thing: string, turn: Promise<unknown>): void {
    if (this.last.get(thing) !== turn) return;
    this.last.delete(thing);
    if (!this.last.size) window.removeEventListener('beforeunload', askFirst);
  }
}

function askFirst(event: BeforeUnloadEvent): void {
  event.preventDefault();
}
