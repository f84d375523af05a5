import './timeline.css';

import { make, setText } from '#base/elements';
import type { SessionData } from '#race/recorded/session';
import { t } from '#texts/strings';
import { Histogram } from '#views/bars';
import { chipBtn } from '../chrome/chips';
import { momentText } from '../sessionpicker/times';

interface TimelineOptions {
  session: SessionData;
  /** The player sails the recorded race from its gun: the timeline can't be moved. */
  isRace: boolean;
  /** The player wants another moment; resolves when the recording is there. */
  onJump(ms: number): Promise<void>;
  /** The player leaves the race for a free sail from that moment. */
  onSailFrom(ms: number): void;
}

/** px above the bars. */
const PAD_TOP = 3;
/** The slider stays where it is while it is nearly right. */
const NEAR_MS = 500;

/** The whole recording in a strip below the top bar, which a tap opens. */
export class SessionTimeline {
  readonly element = make('div', { id: 'sessTl', className: 'panel folded' });
  private readonly time = make('b', { textContent: '–' });
  private readonly toggle = make('button', { type: 'button' }, this.time, make('i', { textContent: '▾' }));
  private readonly scrub = make('input', { type: 'range', className: 'over-bars' });
  private readonly strip = make('div', { className: 'strip' }, this.scrub);
  private readonly message = make('span', { role: 'status' });
  private readonly bars: Histogram;
  /** The moment that is on show, epoch ms. */
  private ms: number;
  /** The slider does not follow the recording: a finger has it, or the recording is on its way to it. */
  private hold: 'finger' | 'jump' | null = null;
  /** The boat whose bars are shown in place of the fleet's. */
  private boat = '';

  constructor(private readonly options: TimelineOptions) {
    const { element, toggle, strip, scrub, message } = this;
    const { api, meta, roster, split } = options.session;
    this.ms = meta.start;
    const ends = [meta.start, meta.end].map((ms) => make('small', { textContent: momentText(ms) }));
    element.append(toggle, strip, make('div', { className: 'below' }, ends[0]!, message, ends[1]!));
    // The limits first: they would cut the value.
    Object.assign(scrub, { min: String(meta.start), max: String(meta.end), step: '1000' });
    scrub.value = String(meta.start);
    this.bars = new Histogram({ api, meta, roster, wrap: strip, scrub, onJump() {}, padTop: PAD_TOP });
    // Where only coaches and stations are left out, one read brings the whole fleet's bars; else each boat's are read.
    const isCounted = [...split.scenery, ...split.left].every(
      ({ role }) => role === 'coach' || role === 'station',
    );
    this.bars.setVisible(new Set(split.fleet.map(({ id }) => id)), isCounted && !roster.excluded);
    this.listen();
    this.open(false);
  }

  /** The recording is at another moment; made to be called every frame. */
  show(ms: number): void {
    const { scrub, hold, bars } = this;
    this.ms = ms;
    if (!hold && Math.abs(scrub.valueAsNumber - ms) > NEAR_MS) scrub.value = String(Math.round(ms));
    bars.draw();
  }

  writeTime(): void {
    setText(this.time, momentText(this.ms));
  }

  /** One boat's own bars, or for no id the fleet's. */
  showBoat(id: string | null, name = ''): void {
    this.boat = id === null ? '' : name;
    this.bars.setMode(id === null ? 'fleet' : 'boat', id);
    // In a race the message is not about the bars, and may hold the button for a free sail.
    if (!this.hold && !this.options.isRace) this.say();
  }

  relang(): void {
    this.open(this.isOpen);
    this.bars.relang();
  }

  dispose(): void {
    this.element.remove();
  }

  private get isOpen(): boolean {
    return !this.element.classList.contains('folded');
  }

  private open(isOpen: boolean): void {
    const { element, toggle, scrub } = this;
    element.classList.toggle('folded', !isOpen);
    toggle.ariaExpanded = String(isOpen);
    toggle.ariaLabel = t(isOpen ? 'tlClose' : 'tlOpen');
    scrub.ariaLabel = t('tlTitle');
    scrub.tabIndex = isOpen ? 0 : -1;
    this.say();
  }

  private say(text = this.usualText()): void {
    setText(this.message, text);
  }

  private usualText(): string {
    if (this.options.isRace) return t('tlRaceLocked');
    return this.boat ? t('tlBoatBars', { name: this.boat }) : t('tlSeekHint');
  }

  private listen(): void {
    const { element, toggle, strip, scrub } = this;
    const { isRace } = this.options;
    // Presses here do not steer, nor do arrow keys while the slider has the focus. After a press it gives the focus up:
    // the keys steer again.
    element.addEventListener('pointerdown', (event) => event.stopPropagation());
    scrub.addEventListener('keydown', (event) => event.stopPropagation());
    scrub.addEventListener('pointerup', () => scrub.blur());
    for (const end of ['pointerup', 'pointercancel']) {
      // After the change, which does not come when the slider is back where it was.
      scrub.addEventListener(end, () => setTimeout(() => this.hold === 'finger' && this.release()));
    }
    toggle.addEventListener('click', () => this.open(!this.isOpen));
    strip.addEventListener('click', () => {
      if (!this.isOpen) this.open(true);
    });
    scrub.addEventListener('input', () => {
      this.hold = 'finger';
      this.say(isRace ? undefined : t('tlJumpTo', { time: momentText(scrub.valueAsNumber) }));
    });
    scrub.addEventListener('change', () => void this.letGo());
  }

  private async letGo(): Promise<void> {
    const { scrub, message, options } = this;
    const ms = scrub.valueAsNumber;
    const time = momentText(ms);
    if (options.isRace) {
      scrub.value = String(Math.round(this.ms));
      this.release();
      message.append(
        ' ',
        chipBtn(t('tlFreeFrom', { time }), true, () => options.onSailFrom(ms)),
      );
    } else {
      this.hold = 'jump';
      this.say(t('tlJumping', { time }));
      await options.onJump(ms);
      if (this.hold === 'jump') this.release();
    }
  }

  /** The slider follows the recording again. */
  private release(): void {
    this.hold = null;
    this.say();
  }
}
