/*
 * Synthesises hails from short gliding tones. `call` picks the melody and waveform and fixes one
 * start time, from which `sing` schedules each tone on the audio clock through its own oscillator,
 * filter and gain. Nothing waits for the sound to end; a false result lets the caller tell the
 * player that sound is off.
 */
import type { HudSound } from '../around';

interface Tone {
  /** Glides, Hz. */
  from: number;
  to: number;
  /** Seconds into the call. */
  at: number;
  /**
   * Has to exceed `RISE` plus `FALL`, 0.08 s, or the fade would begin before the tone is at full
   * level.
   */
  length: number;
  gain?: number;
}

const GAIN = 0.22;
/** Seconds; a call begins a moment ahead, so that nothing of it is cut off. */
const AHEAD = 0.02;
const RISE = 0.03;
const FALL = 0.05;
const TAIL = 0.02;
const THROAT_Q = 1.2;

/**
 * Serves any hail without a melody of its own, such as "up" and "hold".
 */
const SHOUT: readonly Tone[] = [
  { from: 380, to: 470, at: 0, length: 0.18 },
  { from: 380, to: 470, at: 0.24, length: 0.18 },
];
/** The melody of each word; a protest is whistled. */
const CALLS: Readonly<Record<string, readonly Tone[]>> = {
  starboard: [
    { from: 330, to: 420, at: 0, length: 0.22 },
    { from: 420, to: 300, at: 0.26, length: 0.34 },
  ],
  room: [
    { from: 300, to: 380, at: 0, length: 0.16 },
    { from: 330, to: 420, at: 0.2, length: 0.16 },
    { from: 360, to: 460, at: 0.4, length: 0.22 },
  ],
  protest: [
    { from: 2100, to: 2300, at: 0, length: 0.6, gain: 0.18 },
    { from: 2300, to: 2100, at: 0.65, length: 0.3, gain: 0.16 },
  ],
};

/** Sounds a hail; false while there is no sound. */
export function call({ on, ctx, master }: HudSound, hail: string): boolean {
  if (!on || !ctx) return false;
  const start = ctx.currentTime + AHEAD;
  const type = hail === 'protest' ? 'sine' : 'sawtooth';
  for (const tone of CALLS[hail] ?? SHOUT) sing(ctx, master ?? ctx.destination, start, type, tone);
  return true;
}

function sing(
  ctx: AudioContext,
  output: AudioNode,
  start: number,
  type: OscillatorType,
  { from, to, at, length, gain = GAIN }: Tone,
): void {
  const begin = start + at;
  const end = begin + length;
  const voice = new OscillatorNode(ctx, { type, frequency: from });
  voice.frequency.setValueAtTime(from, begin);
  voice.frequency.linearRampToValueAtTime(to, end);
  // The sum is twice the middle of the glide: 380 to 470 Hz gives 850 Hz, the second harmonic of
  // 425 Hz.
  const throat = new BiquadFilterNode(ctx, { type: 'bandpass', frequency: from + to, Q: THROAT_Q });
  const level = new GainNode(ctx, { gain: 0 });
  level.gain.setValueAtTime(0, begin);
  level.gain.linearRampToValueAtTime(gain, begin + RISE);
  // Holds the level until the fade. Without this point the ramp to 0 would start right after the
  // rise: a 0.18 s tone is full from 0.03 to 0.13 s.
  level.gain.setValueAtTime(gain, end - FALL);
  level.gain.linearRampToValueAtTime(0, end);
  voice.connect(throat).connect(level).connect(output);
  voice.start(begin);
  voice.stop(end + TAIL);
}
