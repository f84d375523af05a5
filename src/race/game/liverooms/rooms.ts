import type { RoomInfo } from '#race/wire/messages';
import { t } from '#texts/strings';
import type { Game } from '../game';
import type { Live } from '../relayline/live';
import { forgetProbe } from '../relayline/probe';
import { signalText } from '../relayline/signals';
import { lapCode } from '../start/nextrace';
import { HOME_VENUE } from '../venues';
import type { LiveRace } from './liverace';
import { roomEnv } from './plan';
import { Quay } from './quay';
import { type Refusal, refusalText } from './refusal';
import { RoomVoyage } from './roomvoyage';

declare module '../game' {
  interface Game {
    /** There once the player has looked for others to race. */
    rooms?: Rooms;
  }
}

/** What the room sheet shows. */
export type RoomView = 'connecting' | 'choose' | 'lobby' | Refusal;

const TOAST_MS = {
  reconnecting: 3500,
  resumed: 2000,
  lost: 4000,
  signal: 2600,
  notCounted: 5000,
  error: 3000,
};
/** For the refusal "course", as it asks the player to reload the page. */
const COURSE_MS = 6000;
/** The relay's refusals after which the player chooses again. */
const BACK_TO_CHOICE = ['no_room', 'started', 'full', 'course'];
const COME_BACK_MS = 3000;
/** Players who come late, one soon after another, are drawn together, as the picture is built anew for them. */
const GATHER_MS = 300;

/** A refusal in the statistics' words. */
const COUNTED_AS = { full: 'full', anonfull: 'full', closed: 'closed', offline: 'closed' };

/** Live rooms as the player sees them: the way into a room, and the race in it. */
export class Rooms {
  view: RoomView = 'connecting';
  /** What went wrong last, above the choices. */
  note = '';
  /** The code that was typed last, to be mended. */
  typed = '';
  /** The player made the room, and did not become its host when another left. */
  isMaker = false;
  private readonly quay: Quay;
  private voyage: RoomVoyage | null = null;
  /** The private room in whose lobby the player waits, also while the line is lost. */
  private lobby: RoomInfo | null = null;
  private returning: ReturnType<typeof setTimeout> | undefined;
  /** Asks once more for the room that the relay has not answered for yet. */
  private askAgain: (() => Promise<void>) | null = null;
  private picturing: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly game: Game) {
    this.quay = new Quay(game, (live) => {
      live
        .on('room', (room) => this.enter(room))
        .on('states', (states) => {
          if (this.race?.see(states)) this.drawAnew();
        })
        .on('fin', (fin) => {
          this.race?.finish(fin);
          this.drawResults();
        })
        .on('nf', ({ why }) => {
          if (!this.race) return;
          this.race.notCounted = why;
          // The results say it, too.
          if (this.game.sheets.open !== 'results') this.say(`liveNf_${why}`, 'notCounted');
          this.drawResults();
        })
        .on('results', ({ rows }) => {
          if (!this.race) return;
          this.race.results = rows;
          this.count('results');
          this.drawResults();
        })
        .on('left', ({ id }) => this.race?.leave(id))
        .on('sig', ({ id, i }) => this.game.toast(`${this.nameOf(id)}: ${signalText(i)}`, TOAST_MS.signal))
        .on('err', ({ e }) => this.refused(e))
        .on('reconnecting', () => this.say('liveReconnecting', 'reconnecting'))
        .on('resumed', () => {
          this.race?.catchUp();
          this.say('liveResumed', 'resumed');
          this.count('resumed');
        })
        .on('close', () => this.lost());
    });
  }

  get room(): RoomInfo | null {
    return this.quay.live?.room ?? this.lobby;
  }

  /** The line to the lobby's room is lost, and looked for. */
  get isAway(): boolean {
    return !this.quay.live?.room;
  }

  /** The relay's clock, epoch ms. */
  get now(): number {
    return this.quay.live?.serverNow() ?? Date.now();
  }

  /** The race that is sailed among others, once it is made. */
  get race(): LiveRace | null {
    return this.voyage?.race ?? null;
  }

  async choose(): Promise<void> {
    if (await this.connect()) this.show('choose');
  }

  join(code: string): Promise<void> {
    this.typed = code;
    this.isMaker = false;
    return this.ask('join', (live) => live.join(code));
  }

  quickMatch(): Promise<void> {
    return this.ask('quick', (live) => live.quick({ venue: this.venue, cls: this.game.prefs.cls }));
  }

  make(): Promise<void> {
    const { prefs } = this.game;
    const { cls, seq, mode, ai, level } = prefs;
    this.isMaker = true;
    return this.ask('create', (live) =>
      live.create({
        ...{ venue: this.venue, cls, seq, level, env: roomEnv(prefs) },
        fmt: lapCode(prefs) === 0 ? 'quick' : 'full',
        ai: mode === 'free' ? 0 : ai,
      }),
    );
  }

  start(): void {
    this.count('start');
    this.quay.live!.start();
  }

  signal(i: number): void {
    this.quay.live?.signal(i);
  }

  /** Leaves the room, if there is one. The line is kept for the next. */
  leave(): void {
    if (this.room) this.count('leave');
    this.voyage = this.askAgain = null;
    this.waitIn(null);
    clearTimeout(this.picturing);
    this.quay.live?.leave();
  }

  /** The race on the screen is over for good; another one may not be the room's. */
  raceLeft(): void {
    if (this.voyage) this.leave();
  }

  private get venue(): string {
    const { prefs, venues } = this.game;
    return venues.find(prefs.venue) ? prefs.venue : HOME_VENUE;
  }

  /** Asks for a room. A line that died unnoticed takes the question along, so that a new one has to carry it again. */
  private async ask(event: string, wish: (live: Live) => void, isAgain = false): Promise<void> {
    this.askAgain = null;
    if (!(await this.connect())) return;
    if (!isAgain) {
      this.count(event);
      this.askAgain = () => this.ask(event, wish, true);
    }
    wish(this.quay.live!);
  }

  /** False when there is no way in, or the player no longer waits for it. */
  private async connect(): Promise<boolean> {
    this.show('connecting');
    const openness = await this.quay.reach();
    if (this.game.sheets.open !== 'rooms') return false;
    if (openness === 'open') return true;
    this.count(COUNTED_AS[openness]);
    this.show(openness);
    return false;
  }

  private show(view: RoomView, note = ''): void {
    this.view = view;
    this.note = note;
    const { sheets } = this.game;
    if (sheets.open === 'rooms') sheets.redraw();
    else this.game.toSheet('rooms');
  }

  private enter(room: RoomInfo): void {
    const { game, voyage } = this;
    this.askAgain = null;
    if (voyage) {
      if (voyage.room.code === room.code) this.race?.update(room);
    } else if (room.state === 'lobby') {
      this.typed = '';
      this.waitIn(room.pub ? null : room);
      this.show('lobby');
    } else {
      const next = new RoomVoyage(game, this.quay.live!, room);
      void game.sail(next);
      // Only now: `sail` first ends the race before, which would leave this room if it were known already.
      this.voyage = next;
      this.waitIn(null);
    }
  }

  /** Keeps the lobby's code in the page's address, so that a page that is loaded again finds back. */
  private waitIn(room: RoomInfo | null): void {
    clearTimeout(this.returning);
    this.lobby = room;
    const address = new URL(location.href);
    if (room) address.searchParams.set('room', room.code);
    else address.searchParams.delete('room');
    if (address.href !== location.href) history.replaceState(history.state, '', address);
  }

  private refused(code: string): void {
    if (code === 'rate') return;
    const isAnswer = this.askAgain !== null;
    this.askAgain = null;
    const key = `liveErr_${code}`;
    const text = t(key) === key ? t('liveErr') : t(key);
    this.game.toast(text, code === 'course' ? COURSE_MS : TOAST_MS.error);
    if (!isAnswer && !BACK_TO_CHOICE.includes(code)) return;
    // Whoever comes back from sending the code may have missed the toast.
    const note = this.lobby ? text : '';
    if (!this.voyage && BACK_TO_CHOICE.includes(code)) this.waitIn(null);
    this.show('choose', note);
  }

  private lost(): void {
    if (this.voyage) {
      this.race?.lose();
      this.count('lost');
      // The results say it, too.
      if (this.game.sheets.open !== 'results') this.say('liveLost', 'lost');
      this.drawResults();
    } else if (this.game.sheets.open !== 'rooms') return;
    else if (this.askAgain) void this.askAgain();
    else if (this.lobby) {
      this.show('lobby', t('liveReconnecting'));
      void this.comeBack();
    } else this.show('choose', t('liveLost'));
  }

  /** Phones cut the line when their player goes to send the code to friends, who may ask for it meanwhile: the lobby stays
   *  on the page, and the room is asked for until it answers. */
  private async comeBack(): Promise<void> {
    forgetProbe();
    const openness = await this.quay.reach();
    const { lobby, game, quay } = this;
    if (!lobby || !this.isAway || game.sheets.open !== 'rooms') return;
    if (openness === 'open') quay.live!.join(lobby.code);
    else if (this.note !== refusalText(openness)) this.show('lobby', refusalText(openness));
    clearTimeout(this.returning);
    this.returning = setTimeout(() => void this.comeBack(), COME_BACK_MS);
  }

  private drawAnew(): void {
    clearTimeout(this.picturing);
    this.picturing = setTimeout(() => {
      const { world, race, prefs } = this.game;
      if (world && race === this.race?.race) void world.setRace(race!, [], new Set(prefs.layers));
    }, GATHER_MS);
  }

  private drawResults(): void {
    const { sheets } = this.game;
    if (sheets.open === 'results') sheets.redraw();
  }

  private nameOf(id: number): string {
    if (id === this.quay.live?.id) return t('you');
    return this.room?.boats.find((boat) => boat.id === id)?.sail ?? '?';
  }

  private say(key: string, kind: keyof typeof TOAST_MS): void {
    this.game.toast(t(key), TOAST_MS[kind]);
  }

  private count(a: string): void {
    this.game.vstats?.ev('live', { a });
  }
}
