// biome-ignore lint/suspicious/noExplicitAny: whatever a component's own methods take.
type Method = (...words: any[]) => unknown;
type Words<Parts, What extends keyof Parts> = Parameters<Extract<Parts[What], Method>>;
type Answer<Parts, What extends keyof Parts> = ReturnType<Extract<Parts[What], Method>>;

interface Made<Component> {
  name: string;
  component: Component;
  place: number;
}

/** All that a page is made of. One component's trouble is reported once and leaves the others working. */
export class Components<Component extends object> {
  private readonly made: Made<Component>[] = [];
  private readonly reported = new Set<unknown>();

  constructor(private readonly page: string) {}

  /** `place` orders them: one may arrive after those that it comes before. */
  add(name: string, component: Component, place = this.made.length): void {
    this.made.push({ name, component, place });
    this.made.sort((a, b) => a.place - b.place);
  }

  /** What all of them do at one moment of a frame. */
  run<What extends keyof Component>(
    moment: What,
    // Two parameters and no `...words`, which would make a new list in every frame.
    first: Words<Component, What>[0],
    second?: Words<Component, What>[1],
  ): void {
    for (const one of this.made) this.call(one, moment, first, second);
  }

  /** Tells everyone who listens, or asks them: what they answered, in their order. */
  tell<What extends keyof Component>(
    what: What,
    ...[first, second]: Words<Component, What>
  ): Answer<Component, What>[] {
    const answers = this.made.map((one) => this.call(one, what, first, second));
    return answers.filter((answer) => answer !== undefined) as Answer<Component, What>[];
  }

  /** Asks one after another until one has dealt with it; answers whether one has. */
  offer<What extends keyof Component>(what: What, ...[first, second]: Words<Component, What>): boolean {
    return this.made.some((one) => this.call(one, what, first, second) === true);
  }

  report(what: unknown, error: unknown): void {
    if (this.reported.has(what)) return;
    this.reported.add(what);
    console.error(`The ${this.page} goes on without`, what, error);
  }

  private call(
    { name, component }: Made<Component>,
    what: keyof Component,
    first: unknown,
    second: unknown,
  ): unknown {
    try {
      return (component[what] as Method | undefined)?.call(component, first, second);
    } catch (error) {
      this.report(`${name}, ${String(what)}`, error);
      return undefined;
    }
  }
}
