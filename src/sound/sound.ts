import { pictured } from '#base/elements';
import { t as translate } from '#texts/lang';
import { blast, prepareNotes } from './blast';
import { type HornTime, PATTERNS, patternOf } from './horns';
import { type Noise, noiseBuffer, startNoise } from './noise';

export { type HornTime, hornTimes } from './horns';

const FADE_IN = { level: 0.8, s: 0.5 };
const WIND = { rate: 1, type: 'bandpass', q: 0.7 } as const;
const WATER = { rate: 0.73, type: 'lowpass', q: 0.4 } as const;
/** How quickly the noises follow, seconds. */
const FOLLOW = { usual: 0.3, waterGain: 0.2 };

/** A clock that moved farther in one frame has jumped, ms. */
const JUMP_MS = 5000;
const HORN = { delay: 0.02, apart: 0.3 };

/** Wind, water and the horns of the race, made as they are heard. Silent until the viewer switches it on. */
export class Sound {
  on = false;
  /** None until it is first switched on. */
  ctx?: AudioContext;
  /** All that sounds goes through it. */
  master?: GainNode;
  horns: readonly HornTime[] = [];
  private wind?: Noise;
  private water?: Noise;
  /** On the audio clock, seconds. */
  private hornUntil = 0;

  constructor(readonly btn: HTMLElement) {
    btn.hidden = false;
    btn.addEventListener('click', () => this.toggle());
    document.addEventListener('visibilitychange', () => this.rest(document.hidden || !this.on));
    this.render();
  }

  /** Browsers let sound begin only with a tap. */
  toggle(): void {
    if (!this.ctx && !this.build()) {
      this.btn.hidden = true;
      return;
    }
    this.on = !this.on;
    this.rest(!this.on);
    if (this.on) {
      const { gain } = this.master!;
      const now = this.ctx!.currentTime;
      gain.cancelScheduledValues(now);
      gain.setValueAtTime(0, now);
      gain.linearRampToValueAtTime(FADE_IN.level, now + FADE_IN.s);
    }
    this.render();
  }

  /** Writes the switch; a page may have it drawn otherwise. */
  render(): void {
    this.btn.replaceChildren(...pictured(this.on ? translate('🔊 On') : translate('🔇 Off')));
    this.btn.setAttribute('aria-pressed', String(this.on));
    this.btn.classList.toggle('on', this.on);
  }

  relang(): void {
    this.render();
  }

  /** Follows the boat; made to be called every frame. Speeds are in m/s. `t` is the clock and `moved` how far it went
   *  since the last call, both ms; `timeS` runs on whatever the clock does. */
  update(aws: number, sog: number, t: number, moved: number, playing: boolean, timeS: number): void {
    if (!this.on || !this.ctx) return;
    this.blow(Math.max(0, aws || 0), timeS);
    this.rush(playing ? Math.max(0, sog || 0) : 0, timeS);
    if (!playing || moved <= 0 || moved >= JUMP_MS) return;
    for (const horn of this.horns) if (horn.t >= t - moved && horn.t <= t) this.horn(horn.pattern);
  }

  /** One at a time: a horn that would sound into another is left out. */
  horn(pattern: string): void {
    const { ctx, master } = this;
    if (!ctx || !master) return;
    const from = ctx.currentTime + HORN.delay;
    if (from < this.hornUntil) return;
    for (const [start, length] of PATTERNS[patternOf(pattern)]) {
      blast(ctx, master, from + start, length);
      this.hornUntil = from + start + length + HORN.apart;
    }
  }

  /** The wind comes in slow gusts. */
  private blow(aws: number, timeS: number): void {
    const gust = 0.75 + 0.25 * Math.sin(0.7 * timeS) * Math.sin(0.23 * timeS + 1);
    const gain = Math.min(0.5, 0.02 + 0.5 * (aws / 12) ** 1.4) * gust;
    this.turn(this.wind!.filter.frequency, 300 + 70 * aws * gust, FOLLOW.usual);
    this.turn(this.wind!.gain.gain, gain, FOLLOW.usual);
  }

  private rush(sog: number, timeS: number): void {
    const gain = Math.min(0.6, 0.5 * (sog / 4) ** 1.2) * (0.85 + 0.15 * Math.sin(2.1 * timeS));
    this.turn(this.water!.filter.frequency, 250 + 260 * sog, FOLLOW.usual);
    this.turn(this.water!.gain.gain, gain, FOLLOW.waterGain);
  }

  private turn(param: AudioParam, target: number, timeConstant: number): void {
    param.setTargetAtTime(target, this.ctx!.currentTime, timeConstant);
  }

  private rest(isSilent: boolean): void {
    const done = isSilent ? this.ctx?.suspend() : this.ctx?.resume();
    // A browser may refuse; the next tap asks again.
    done?.catch(() => null);
  }

  /** False where nothing can sound. */
  private build(): boolean {
    if (typeof AudioContext === 'undefined') return false;
    const ctx = new AudioContext();
    const master = new GainNode(ctx, { gain: 0 });
    master.connect(ctx.destination);
    prepareNotes(ctx);
    const buffer = noiseBuffer(ctx);
    this.wind = startNoise(ctx, master, { ...WIND, buffer });
    this.water = startNoise(ctx, master, { ...WATER, buffer });
    this.ctx = ctx;
    this.master = master;
    return true;
  }
}
