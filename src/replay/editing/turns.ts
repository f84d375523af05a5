/** Has writes about one thing follow one another: the service keeps the last to arrive, which must be the last made.
 *  While any is under way, the browser asks before it leaves the page. */
export class Turns {
  private readonly last = new Map<string, Promise<unknown>>();

  take<Result>(thing: string, write: () => Promise<Result>): Promise<Result> {
    const turn = (this.last.get(thing) ?? Promise.resolve()).then(write);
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
