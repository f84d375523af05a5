/** What an editor is asked before it is done. */
export type Question = 'hide' | 'silence' | 'delete';

/** Questions that close when another opens; the rest may stand beside it. */
const CLOSES: Record<Question, readonly Question[]> = {
  hide: ['delete'],
  silence: ['hide', 'delete'],
  delete: ['silence'],
};

/** The clip whose tools are unfolded, and what is being asked about which clip. */
export class Questions {
  unfolded: string | null = null;
  private readonly open = new Map<Question, string>();

  fold(clip: string): void {
    this.unfolded = this.unfolded === clip ? null : clip;
    this.open.delete('silence');
    this.open.delete('delete');
  }

  ask(question: Question, clip: string): void {
    for (const other of CLOSES[question]) this.open.delete(other);
    this.open.set(question, clip);
  }

  close(question: Question): void {
    this.open.delete(question);
  }

  isOpen(question: Question, clip: string): boolean {
    return this.open.get(question) === clip;
  }
}
