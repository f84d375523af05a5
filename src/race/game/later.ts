/** What is to happen some seconds of sailing later: while a race is paused these do not pass. */
export class Later {
  private waiting: { left: number; run: () => void }[] = [];

  add(seconds: number, run: () => void): void {
    this.waiting.push({ left: seconds, run });
  }

  pass(dt: number): void {
    if (!this.waiting.length) return;
    for (const one of this.waiting) one.left -= dt;
    const due = this.waiting.filter(({ left }) => left <= 0);
    if (!due.length) return;
    this.waiting = this.waiting.filter(({ left }) => left > 0);
    for (const { run } of due) run();
  }

  clear(): void {
    this.waiting = [];
  }
}
