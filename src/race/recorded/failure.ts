/** Why a session cannot be sailed, as a key of the game's texts: the one line that the player reads. */
type FailureKey = 'sessNotFound' | 'sessFail' | 'sessNoBoats' | 'sessNoPos' | 'sessFar' | 'sessNoWater';

export class KeyedError extends Error {
  override name = 'KeyedError';

  constructor(
    readonly key: FailureKey,
    cause?: unknown,
  ) {
    super(key, { cause });
  }
}
