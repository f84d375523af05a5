interface Step {
  from: string;
  to: string;
}

export type Way = 'undo' | 'redo';

/** What boats were called during this visit, to go back and forth. An empty name is a boat's own. */
export class Renames {
  private readonly boats = new Map<string, Record<Way, Step[]>>();

  constructor(private readonly save: (id: string, name: string) => Promise<boolean>) {}

  /** The name that a step would give back; null when there is none. */
  next(id: string, way: Way): string | null {
    const step = this.of(id)[way].at(-1);
    if (!step) return null;
    return way === 'undo' ? step.from : step.to;
  }

  async rename(id: string, from: string, to: string): Promise<void> {
    if (from === to || !(await this.save(id, to))) return;
    const steps = this.of(id);
    steps.undo.push({ from, to });
    steps.redo = [];
  }

  async step(id: string, way: Way): Promise<void> {
    const steps = this.of(id);
    const step = steps[way].pop();
    if (!step) return;
    const isSaved = await this.save(id, way === 'undo' ? step.from : step.to);
    const back = way === 'undo' ? 'redo' : 'undo';
    steps[isSaved ? back : way].push(step);
  }

  private of(id: string): Record<Way, Step[]> {
    const steps = this.boats.get(id) ?? { undo: [], redo: [] };
    this.boats.set(id, steps);
    return steps;
  }
}
