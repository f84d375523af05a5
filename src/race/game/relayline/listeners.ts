export type Handler<Said> = (said: Said) => void;

/** Who wants to hear of what. One that fails leaves the others working. */
export class Listeners<Events extends object> {
  private readonly handlers: { [Name in keyof Events]?: Handler<Events[Name]>[] } = {};

  add<Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>): void {
    this.handlers[name] = [...(this.handlers[name] ?? []), handler];
  }

  fire<Name extends keyof Events>(name: Name, said: Events[Name]): void {
    for (const handler of this.handlers[name] ?? []) {
      try {
        handler(said);
      } catch (error) {
        console.warn('live', name, error);
      }
    }
  }
}
