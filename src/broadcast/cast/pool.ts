/** A list that is written anew in every frame from records made once. */
export class Pool<Item> {
  readonly items: Item[] = [];
  private readonly made: Item[] = [];

  constructor(private readonly make: () => Item) {}

  clear(): void {
    this.items.length = 0;
  }

  /** The record that `keep` would add. */
  get next(): Item {
    const place = this.items.length;
    this.made[place] ??= this.make();
    return this.made[place];
  }

  keep(): void {
    this.items.push(this.next);
  }
}
