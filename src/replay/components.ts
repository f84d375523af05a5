import type { Component, Frame, FrameSteps } from './component';
import type { ReplayPage } from './page';

export type Step = (page: ReplayPage, frame: Frame) => void;

type Moment = keyof FrameSteps;
type Told = Exclude<keyof Component, Moment>;
type Listener<What extends Told> = NonNullable<Component[What]>;

interface Placed {
  place: number;
  run: Step;
}

/** All that the page is made of. One component's trouble is reported once and leaves the others working. */
export class Components {
  private readonly made = new Map<string, Component>();
  private readonly steps: Record<Moment, Placed[]> = { draw: [], show: [], over: [], tick: [] };
  private readonly reported = new Set<unknown>();

  /** `place` orders the steps of a frame: a component may arrive after those that it comes before. */
  add(name: string, place: number, component: Component): void {
    this.made.set(name, component);
    for (const moment of Object.keys(this.steps) as Moment[]) {
      if (!component[moment]) continue;
      const steps = this.steps[moment];
      steps.push({ place, run: (_, frame) => component[moment]!(frame) });
      steps.sort((a, b) => a.place - b.place);
    }
  }

  /** What all components do at one moment of the frame. */
  run(moment: Moment, page: ReplayPage, frame: Frame): void {
    for (const { run } of this.steps[moment]) this.guard(run, page, frame);
  }

  /** Whatever goes wrong in one step, the others draw their part. */
  guard(step: Step, page: ReplayPage, frame: Frame): void {
    try {
      step(page, frame);
    } catch (error) {
      this.report(step, error);
    }
  }

  /** Tells every component that listens, or asks it: what they answered, in their order. */
  tell<What extends Told>(what: What, ...words: Parameters<Listener<What>>): ReturnType<Listener<What>>[] {
    const answers: ReturnType<Listener<What>>[] = [];
    for (const [name, component] of this.made) {
      const listener = component[what] as
        | ((...words: Parameters<Listener<What>>) => ReturnType<Listener<What>>)
        | undefined;
      try {
        if (listener) answers.push(listener.apply(component, words));
      } catch (error) {
        this.report(`${name}, ${what}`, error);
      }
    }
    return answers;
  }

  report(what: unknown, error: unknown): void {
    if (this.reported.has(what)) return;
    this.reported.add(what);
    console.error('The replay goes on without', what, error);
  }
}
