/** Why a race cannot begin: the key of the line that tells the player. */
export class NoStart extends Error {
  constructor(readonly key: string) {
    super(key);
  }
}
