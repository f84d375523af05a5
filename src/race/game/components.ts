import type { Race } from '#race/sim/race';
import type { Component, Frame, FrameSteps } from './component';

type Moment = keyof FrameSteps;
type Told = Exclude<keyof Component, Moment>;
type Words<What extends Told> = Parameters<NonNullable<Component[What]>>;

interface Named {
  name: string;
  component: Component;
}

/** All that the game is made of, in the order of their table. One component's trouble is reported once and leaves the
 *  others working. */
export class Components {
  private readonly made: Named[] = [];
  private readonly reported = new Set<string>();

  add(name: string, component: Component): void {
    this.made.push({ name, component });
  }

  /** What all components do at one moment of the frame. */
  run(moment: Moment, race: Race, frame: Frame): void {
    for (const { name, component } of this.made) {
      try {
        component[moment]?.(race, frame);
      } catch (error) {
        this.report(`${name}, ${moment}`, error);
      }
    }
  }

  /** Tells every component that listens. */
  tell<What extends Told>(what: What, ...words: Words<What>): void {
    for (const one of this.made) this.call(one, what, words);
  }

  /** Asks one after another until one has dealt with it; answers whether one has. */
  offer<What extends Told>(what: What, ...words: Words<What>): boolean {
    return this.made.some((one) => this.call(one, what, words) === true);
  }

  report(what: string, error: unknown): void {
    if (this.reported.has(what)) return;
    this.reported.add(what);
    console.error('The game goes on without', what, error);
  }

  private call<What extends Told>({ name, component }: Named, what: What, words: Words<What>): unknown {
    try {
      return (component[what] as ((...words: Words<What>) => unknown) | undefined)?.apply(component, words);
    } catch (error) {
      this.report(`${name}, ${what}`, error);
      return undefined;
    }
  }
}
