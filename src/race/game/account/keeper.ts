import { statusOf } from '#account/service';
import { isRecord } from '#base/checks';
import { readStored, removeStored, writeStored } from '#base/storage';
import type { Game } from '../game';
import type { SurveyState } from '../survey/rules';
import { askRelay } from './relay';
import {
  type Choices,
  choicesOf,
  makeBlob,
  mergeChoices,
  mergeCourses,
  mergeSurvey,
  sailedSince,
  type Times,
  timesOf,
  VERSION,
} from './savedgame';

/** What this device and an account last had in common, with the account's user. */
const COMMON_KEY = 'ventrellorace.common.v1';
/** Changes that come in a row go together. */
const GATHER_MS = 3000;

interface Common {
  prefs: Choices;
  /** This device's when they were last in step. */
  times: Times;
  /** What the player has had deleted from the account, and this device still has. */
  deleted: Times;
}

export interface KeeperOptions {
  token: string;
  user: string;
  /** The player's choices as they were before this visit or sign-in: what differs now is newer than the account's. */
  before: Choices;
  /** The relay no longer takes the token. */
  onRefused(): void;
}

/** Keeps the game of one signed-in player in step with the relay. Both sides only ever gain courses, times and ghosts,
 *  however many devices do this at once. Once the player has had the account's game deleted, it gets only what is sailed
 *  after that. */
export class Keeper {
  readonly token: string;
  /** What the account knows of the survey. */
  survey: SurveyState | undefined;
  /** This device still lacks what the account has. */
  private isBehind = true;
  /** This device's game when it was last in step, as text. */
  private known = '';
  private before: Choices;
  /** Null until this device has been in step with the account. */
  private times: Times | null;
  private deleted: Times;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private last: Promise<void> = Promise.resolve();

  constructor(
    private readonly game: Game,
    private readonly options: KeeperOptions,
  ) {
    this.token = options.token;
    const common = commonWith(options.user);
    this.before = common?.prefs ?? choicesOf(options.before);
    // The game's first versions noted only the choices.
    this.times = common && (common.times ?? timesOf(game.ghosts.all()));
    this.deleted = common?.deleted ?? {};
    void this.save();
  }

  /** Something worth saving may have changed. */
  changed(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.save(), GATHER_MS);
  }

  /** The player has come ashore: what waited for that is done. */
  ashore(): void {
    if (this.isBehind) void this.save();
  }

  /** Saves once more, and takes nothing over any longer: the player is leaving. */
  finish(): Promise<void> {
    this.isBehind = false;
    return this.save();
  }

  /** Saves nothing more until something changes; resolves when nothing is on its way. */
  rest(): Promise<void> {
    clearTimeout(this.timer);
    return this.last;
  }

  private save(): Promise<void> {
    clearTimeout(this.timer);
    this.last = this.last
      .then(() => this.step())
      .catch((error) => {
        // Everything else comes right with the next change, or the next visit.
        if (statusOf(error) === 401) this.options.onRefused();
      });
    return this.last;
  }

  private async step(): Promise<void> {
    const { game, token } = this;
    if (!this.isBehind && this.ownText() === this.known) return;
    const { blob } = await askRelay('GET', 'save', token);
    const saved = isRecord(blob) ? blob : {};
    // A newer version of the game wrote it: saving would lose what this one does not know.
    if (Number(saved.v) > VERSION) return;
    const prefs = mergeChoices(saved.prefs, game.prefs, this.before);
    const courses = game.ghosts.all();
    // An account that was in step has a game, unless the player had it deleted, as on another device.
    const deleted = isRecord(blob) ? null : this.times;
    if (deleted) this.deleted = deleted;
    this.survey = mergeSurvey(saved.survey, this.survey);
    if (this.isBehind) {
      game.ghosts.write(mergeCourses(saved.ghosts, courses));
      game.survey?.restore(this.survey);
      // Nobody's camera or steering changes under way.
      if (game.sheets.open && !game.running) this.follow(prefs, blob);
    }
    const own = this.ownText();
    const before = choicesOf(game.prefs);
    const times = timesOf(game.ghosts.all());
    const fresh = sailedSince(this.deleted, courses);
    const next = makeBlob(prefs, mergeCourses(saved.ghosts, fresh), this.survey);
    // Without `known` this visit has changed nothing yet, but an earlier one may have, without a network.
    const hasChanged = this.known && this.known !== own;
    const isNews = hasChanged || Object.keys(fresh).length || !isSame(before, this.before);
    if (deleted ? isNews : !isSame(next, blob)) await askRelay('PUT', 'save', token, next);
    this.known = own;
    this.times = times;
    if (this.isBehind) return;
    this.before = before;
    const common: Common = { prefs: before, times, deleted: this.deleted };
    writeStored(COMMON_KEY, JSON.stringify({ user: this.options.user, ...common }));
  }

  private follow(prefs: Choices, blob: unknown): void {
    const { game } = this;
    this.isBehind = false;
    if (!isRecord(blob)) return;
    Object.assign(game.prefs, prefs);
    game.savePrefs();
    game.sheets.redraw();
    game.vstats?.ev('signin', { a: 'restored', how: 'none' });
  }

  private ownText(): string {
    const { prefs, ghosts } = this.game;
    return JSON.stringify(makeBlob(prefs, ghosts.all(), this.survey));
  }
}

/** Called when nobody is signed in: what a guest chooses must not count as newer choices of the account's player. */
export function forgetCommon(): void {
  removeStored(COMMON_KEY);
}

function commonWith(user: string): (Partial<Common> & Pick<Common, 'prefs'>) | null {
  try {
    const common: unknown = JSON.parse(readStored(COMMON_KEY) ?? '');
    if (!isRecord(common) || common.user !== user || !isRecord(common.prefs)) return null;
    return common as unknown as Common;
  } catch {
    return null;
  }
}

function isSame(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b);
}
