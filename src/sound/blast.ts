const LOW_PASS = 1800;
const LEVEL = 0.28;
/** Seconds. */
const RISE = 0.12;
const FALL = 0.08;
const TAIL = 0.05;
/** Three notes, slightly off a chord, make a horn. */
const NOTES: readonly (readonly [hertz: number, type: OscillatorType])[] = [
  [311, 'sawtooth'],
  [466, 'square'],
  [622, 'sawtooth'],
];

/** Schedules one blast of a horn on the audio clock, seconds. */
export function blast(ctx: AudioContext, output: AudioNode, from: number, length: number): void {
  const to = from + length;
  const gain = new GainNode(ctx, { gain: 0 });
  gain.gain.setValueAtTime(0, from);
  gain.gain.linearRampToValueAtTime(LEVEL, from + RISE);
  gain.gain.setValueAtTime(LEVEL, to - FALL);
  gain.gain.linearRampToValueAtTime(0, to);
  const filter = new BiquadFilterNode(ctx, { type: 'lowpass', frequency: LOW_PASS });
  gain.connect(filter).connect(output);
  for (const [frequency, type] of NOTES) {
    const note = new OscillatorNode(ctx, { frequency, type });
    note.connect(gain);
    note.start(from);
    note.stop(to + TAIL);
  }
}

/** A browser works out the wave of a first note when it is made: better with the viewer's tap than in the middle of
 *  a frame. */
export function prepareNotes(ctx: AudioContext): void {
  for (const [, type] of NOTES) new OscillatorNode(ctx, { type });
}
