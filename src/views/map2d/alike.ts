/** Colours whose channels differ by no more look the same on a thin line. */
const HARDLY_SEEN = 24;

/** Each "rgb(…)" as numbers; other ways of writing a colour have none. */
const channels = new Map<string, readonly number[]>();

/** Whether two colours can hardly be told apart, as neighbours on a scale of speeds. */
export function areAlike(colour: string, other: string): boolean {
  if (colour === other) return true;
  const a = channelsOf(colour);
  const b = channelsOf(other);
  if (a.length !== b.length || !a.length) return false;
  for (let i = 0; i < a.length; i++) if (Math.abs(a[i]! - b[i]!) > HARDLY_SEEN) return false;
  return true;
}

function channelsOf(colour: string): readonly number[] {
  let numbers = channels.get(colour);
  if (!numbers) {
    numbers = colour.startsWith('rgb(') ? colour.slice(4, -1).split(',').map(Number) : [];
    channels.set(colour, numbers);
  }
  return numbers;
}
