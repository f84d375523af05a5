import { byId } from '#base/elements';
import type { Race } from '#race/sim/race';
import type { RaceEvent } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Around } from './around';
import { openGlossary } from './glossary/glossary';
import { Hails, type PlayerHail } from './hails/hails';
import { messageOf } from './hails/messages';
import { Lines } from './lines/lines';
import { PhoneFeed } from './lines/phonefeed';
import { labelled } from './lines/windblock';
import { MarkCard } from './markcard/markcard';
import { PhoneHud, PhoneOverlay } from './phone';
import { act } from './rail/actions';
import { BoardCall } from './rail/boardcall';
import { controlsOf } from './rail/controls';
import { FlattenCue } from './rail/flattencue';
import { HoldRow } from './rail/holds';
import { Rail } from './rail/rail';

/** The player's place in the boat: controls, advice and voices of the race. One for the page's life; for each race
 *  `end` of the one before, `prepare`, the world's `setRace`, `start`, and `frame` until its `end`. */
export class RaceUI {
  race: Race | null = null;
  /** The player trims and hikes. */
  sailor = false;
  /** The player wants to change between steering only and sailing. */
  onAssist: (() => void) | null = null;
  /** Null where a phone's screen cannot be drawn. */
  readonly hud: PhoneHud | null;
  readonly overlay: PhoneOverlay | null;

  private isLive = false;
  private readonly rail: Rail;
  private readonly holdRow: HoldRow;
  private readonly flattenCue: FlattenCue;
  private readonly boardCall: BoardCall;
  private readonly hails: Hails;
  private readonly markInfo: MarkCard;
  private readonly phoneFeed = new PhoneFeed();
  private lines: Lines | null = null;
  private closeGlossary = () => {};

  constructor(private readonly around: Around) {
    const { world, input } = around;
    const action = (name: string) => this.action(name);
    this.rail = new Rail({
      action,
      hail: (kind) => this.hail(kind),
      switchAssist: () => this.onAssist?.(),
      setDepower: (depower) => {
        this.race!.input.depower = depower;
      },
    });
    this.holdRow = new HoldRow(input, action);
    this.flattenCue = new FlattenCue(() => action('flatten'));
    this.boardCall = new BoardCall(world);
    this.hails = new Hails(around);
    this.markInfo = new MarkCard(around);
    this.hud = makePhone();
    this.overlay = this.hud && new PhoneOverlay(document.body, this.hud);
    input.onLook = (dx, dy) => world.lookBy(dx, dy);
    input.onZoom = (factor) => {
      if (world.cam.mode === 'chase' || world.cam.mode === 'free') world.zoomBy(factor);
    };
  }

  /** Tells the world what the next race's picture needs, before that is made. */
  prepare(): void {
    const { world, prefs } = this.around;
    world.phoneHud = this.hud;
    world.phoneOn = prefs.phone !== false;
    world.autoLabel = t('autoMarkLabel');
    world.onAutoMarkTap = () => this.markCard();
  }

  /** A race begins on the screen; `room` is given when it is sailed in a live room. */
  start(race: Race, room: object | null = null): void {
    this.race = race;
    this.isLive = room !== null;
    this.sailor = race.assist === 'sailor';
    Object.assign(race.input, { depower: 0, board: false, reef: false, bail: false, right: false });
    this.hud?.reset();
    this.hails.reset();
    this.boardCall.reset();
    this.lines ??= this.makeLines();
    this.lines.reset();
    this.build();
  }

  /** Makes the controls anew, for another way of sailing or another language. */
  build(): void {
    const { race, sailor, isLive, hud } = this;
    if (!race) return;
    const controls = controlsOf({ cls: race.cls, sailor, isLive, hasPhone: hud !== null });
    this.rail.build(controls, sailor);
    this.holdRow.build(controls);
    this.lines?.relang(this.lab('SOG', 'w_speed'));
  }

  /** Every frame of a race, also while it is paused; `now` is on the page's monotonic clock, ms. */
  frame(now: number): void {
    const { race, sailor, hud } = this;
    if (!race) return;
    const { cam, phoneOn } = this.around.world;
    const { st, p } = race.me;
    this.holdRow.update(race, sailor);
    this.rail.update(race, this.boardFrame(now), cam.mode === 'helm' && phoneOn);
    if (p.finished === null) this.flattenCue.update(st);
    else this.flattenCue.hide();
    if (hud) this.phoneFeed.feed(hud, race);
    this.lines?.update(now, race, sailor);
  }

  /** The race leaves the screen. */
  end(): void {
    this.rail.element.hidden = this.holdRow.element.hidden = true;
    this.holdRow.letGo();
    this.flattenCue.hide();
    this.boardCall.hide();
    this.overlay?.close();
    this.markInfo.hide();
    this.closeGlossary();
  }

  /** A key or button; false when it is not the boat's matter. */
  action(name: string): boolean {
    const { race, sailor, around } = this;
    if (!race) return false;
    const { world, toast } = around;
    const hail = (kind: PlayerHail) => this.hail(kind);
    const togglePhone = () => this.togglePhone();
    return act(name, { race, sailor, world, toast, hail, togglePhone });
  }

  /** A press on the picture, in page px; true when it hit the phone on board. */
  tap(x: number, y: number): boolean {
    if (!this.overlay || !this.around.world.phonePick(x, y)) return false;
    this.overlay.open();
    return true;
  }

  /** Tells the player what happened in the race; false when that is for others to say. */
  event(event: RaceEvent): boolean {
    const { race, sailor, hails, around } = this;
    if (!race) return false;
    if (event.kind === 'hailReply') hails.reply(event, race);
    else if (event.kind === 'hail') hails.hear(event.id ?? '', event.hail ?? '');
    else {
      const message = messageOf(event, sailor);
      if (message === undefined) return false;
      if (message?.look !== undefined) around.say(message.text, message.look, message.ms);
      else if (message) around.toast(message.text, message.ms);
    }
    return true;
  }

  /** The player calls out to the boats around. */
  hail(kind: PlayerHail): void {
    this.race?.hail(kind);
    if (this.race) this.hails.shout(kind);
  }

  glossary(): void {
    this.closeGlossary = openGlossary();
  }

  /** A mark's label was tapped. */
  markCard(): void {
    this.markInfo.tapped(this.race);
  }

  /** Adds what there is to say about the marks to the results. */
  results(card: HTMLElement): void {
    this.markInfo.addLine(card, this.race);
  }

  /** An instrument's abbreviation, with its word for who only steers. */
  lab(abbreviation: string, word: string): string {
    return labelled(abbreviation, word, !this.sailor);
  }

  private togglePhone(): void {
    const { overlay } = this;
    if (overlay?.isOpen) overlay.close();
    else overlay?.open();
  }

  /** Draws the centreboard's moves; answers where it is. */
  private boardFrame(now: number): number {
    const { race, boardCall, around } = this;
    if (!race!.cls.board) return 0;
    const at = around.world.boardVis();
    if (race!.me.p.finished === null) boardCall.update(now, at);
    else boardCall.hide();
    return at;
  }

  private makeLines(): Lines {
    return new Lines(byId('hud'), byId('spd'), this.around.say, () => this.glossary());
  }
}

/** The game goes on without a phone on board. */
function makePhone(): PhoneHud | null {
  try {
    return new PhoneHud();
  } catch (error) {
    console.warn('phone', error);
    return null;
  }
}
