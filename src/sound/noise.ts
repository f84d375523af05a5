/** Length of the looped noise, seconds. */
const LENGTH = 3;
const LOUDNESS = 0.2;
/** What each running sum keeps of itself and takes of white noise: together they fall off toward the high notes. */
const SLOW = { keep: 0.99765, take: 0.099 };
const MIDDLE = { keep: 0.963, take: 0.2965 };
const QUICK = { keep: 0.57, take: 1.0527 };
const WHITE = 0.1848;

export interface Noise {
  filter: BiquadFilterNode;
  gain: GainNode;
}

/** Noise without end that leans to the low notes, as wind and water have it. */
export function noiseBuffer(ctx: AudioContext): AudioBuffer {
  const buffer = ctx.createBuffer(1, LENGTH * ctx.sampleRate, ctx.sampleRate);
  const samples = buffer.getChannelData(0);
  let slow = 0;
  let middle = 0;
  let quick = 0;
  for (let i = 0; i < samples.length; i++) {
    const white = 2 * Math.random() - 1;
    slow = SLOW.keep * slow + SLOW.take * white;
    middle = MIDDLE.keep * middle + MIDDLE.take * white;
    quick = QUICK.keep * quick + QUICK.take * white;
    samples[i] = (slow + middle + quick + WHITE * white) * LOUDNESS;
  }
  return buffer;
}

/** A silent stream of noise into `output`: its filter and its gain are its owner's to turn. */
export function startNoise(
  ctx: AudioContext,
  output: AudioNode,
  { buffer, rate, type, q }: { buffer: AudioBuffer; rate: number; type: BiquadFilterType; q: number },
): Noise {
  const source = new AudioBufferSourceNode(ctx, { buffer, loop: true, playbackRate: rate });
  const filter = new BiquadFilterNode(ctx, { type, Q: q });
  const gain = new GainNode(ctx, { gain: 0 });
  source.connect(filter).connect(gain).connect(output);
  source.start();
  return { filter, gain };
}
