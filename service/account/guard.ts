import { Refusal } from '../http';
import type { Challenges } from './challenge';

/** From this try on a challenge has to be solved first. */
const CHALLENGED_TRY = 3;
const TRIES = 5;
const LOCK_S = 60;
/** Enough for every name that is being guessed at once; the oldest is forgotten first. */
const MOST_WATCHED = 1000;

/** Slows down whoever guesses passwords or access codes. */
export class Guard {
  private readonly tallies = new Map<string, { tries: number; lockedUntil: number }>();

  constructor(
    private readonly challenges: Challenges,
    private readonly now: () => number,
  ) {}

  /**
   * Has a try at a name judged: its result, or a 401 for null. A try counts from before it is judged, or any
   * number of them would slip through side by side.
   */
  async attempt<Result>(
    name: string,
    solution: string,
    judge: () => Promise<Result | null>,
  ): Promise<Result> {
    this.count(name, solution);
    const result = await judge();
    if (result === null) throw new Refusal(401);
    this.tallies.delete(name);
    return result;
  }

  private count(name: string, solution: string): void {
    const { tries, lockedUntil } = this.tallies.get(name) ?? { tries: 0, lockedUntil: 0 };
    const wait = Math.ceil((lockedUntil - this.now()) / 1000);
    if (wait > 0) throw new Refusal(429, `Too many tries: locked for ${wait}s.`, { retry_after: wait });
    if (tries + 1 >= CHALLENGED_TRY && !this.challenges.accept(solution)) {
      throw new Refusal(428, 'Solve the challenge first.', {
        code: 'challenge_required',
        challenge: this.challenges.make(),
        turnstile: null,
      });
    }
    const locks = (tries + 1) % TRIES === 0;
    this.tallies.delete(name);
    this.tallies.set(name, { tries: tries + 1, lockedUntil: locks ? this.now() + LOCK_S * 1000 : 0 });
    if (this.tallies.size > MOST_WATCHED) this.tallies.delete(this.tallies.keys().next().value!);
  }
}
