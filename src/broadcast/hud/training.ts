/*
 * Fills the panel of a training with the fastest boats and the best tacks, and pushes a banner
 * when a new boat is fastest or a better tack is found. One call of `show` reads the speeds, feeds
 * the tack watch, tells the news and then writes the markup, in that order, so a tack found in a
 * call can be listed in the same one. What was last told is kept between calls, which holds back
 * repeated banners.
 */
import { t } from '#texts/lang';
import type { RaceBoard } from '../board';
import { fastest, kn, lossText } from '../race/speeds';
import { bestTacks } from '../race/tacks';
import type { Overlay } from './overlay';
import { KEPT_MS, SAME_TACK_MS, type Sailing, TackWatch } from './tackwatch';
import { cell, chip, knots, name, row } from './words';

const BOATS = 3;
const NAME_LETTERS = 12;
/** The fastest boat is news no more often, ms. */
const FASTEST_EVERY = 45_000;
/**
 * The clock may slip back by so much, ms, before the wait for the next banner is given up.
 */
const SEEK_BACK = 5000;
/** A tack is better by at least so much, m/s. */
const BETTER_BY = 0.01;
/**
 * Far enough back that the first fastest boat is told at once, yet a finite number to reckon with.
 */
const LONG_AGO = -1e15;

interface NamedTack {
  id: string;
  name: string;
  /** Where it began. */
  t: number;
  loss: number;
}

/** A training has no ranks: it shows who is fast, and who tacks well. */
export class Training {
  private readonly watch: TackWatch;
  private bestTack: NamedTack | null = null;
  private lastFastest = '';
  private fastestAt = LONG_AGO;

  constructor(private readonly overlay: Overlay) {
    this.watch = new TackWatch(overlay.tvs);
  }

  show(board: RaceBoard | null): void {
    const { overlay } = this;
    const isShown = overlay.tvs.training() && board !== null;
    overlay.show('bc-train', isShown);
    if (!isShown) return;
    const boats = (board.boats ?? []).map(({ boat_id: id, name }) => ({
      id,
      name,
      sog: overlay.tvs.sog(id),
    }));
    // Fed even while the picture has tacks of its own, so that its samples are there once the
    // picture is gone.
    this.watch.follow(boats);
    this.tellFastest(boats);
    const tacks = bestTacks(this.tacksOf(boats), BOATS);
    if (tacks[0]) this.tellBest(tacks[0]);
    this.write(boats, tacks);
  }

  private tellFastest(boats: readonly Sailing[]): void {
    const now = this.overlay.tvs.now();
    const first = fastest(boats);
    // A boat that takes over within the 45 s is told after them if it is still the fastest.
    if (first && first.id !== this.lastFastest && now - this.fastestAt > FASTEST_EVERY) {
      this.lastFastest = first.id;
      this.fastestAt = now;
      this.overlay.banners.push({ kind: 'fastest', name: first.name, sog: first.sog! });
    }
    // After a jump back the old moment would lie in the future and silence the banner until the
    // clock had passed it again.
    if (now < this.fastestAt - SEEK_BACK) this.fastestAt = LONG_AGO;
  }

  /** The picture's own tacks are surer than those told from courses. */
  private tacksOf(boats: readonly Sailing[]): NamedTack[] {
    // An empty list from the picture counts too; the watch steps in only for null or undefined.
    const tacks = this.overlay.cast?.tacks() ?? this.watch.tacks;
    return tacks.flatMap((tack) => {
      const boat = boats.find(({ id }) => id === tack.id);
      return boat ? [{ ...tack, name: boat.name }] : [];
    });
  }

  private tellBest(best: NamedTack): void {
    const { bestTack } = this;
    // Less loss is better: against 0.50 m/s a tack of 0.495 changes nothing, one of 0.48 takes
    // over.
    if (bestTack && best.loss >= bestTack.loss - BETTER_BY) {
      // The panel has forgotten the old one: it is no measure for new ones any more.
      if (Math.abs(this.overlay.tvs.now() - bestTack.t) > KEPT_MS) this.bestTack = best;
      return;
    }
    // Better data may have come in about the same one.
    const isSame = bestTack?.id === best.id && Math.abs(bestTack.t - best.t) < SAME_TACK_MS;
    const { name, loss } = best;
    // The very first tack has beaten nobody, so it is kept without a banner.
    if (bestTack && !isSame) this.overlay.banners.push({ kind: 'tack', name, loss });
    this.bestTack = best;
  }

  private write(boats: readonly Sailing[], tacks: readonly NamedTack[]): void {
    const { tvs } = this.overlay;
    const unit = `<small>${t('kn')}</small>`;
    // `filter` makes a new array, so sorting leaves the caller's order alone. A speed of 0 stays
    // in the list.
    const fast = boats
      .filter(({ sog }) => sog != null)
      .sort((a, b) => b.sog! - a.sog!)
      .slice(0, BOATS)
      .map(({ id, name: own, sog }, place) =>
        row('bc-row', cell('bc-rk tn', place + 1) + namedChip(id, own) + cell('bc-v tn', knots(sog!) + unit)),
      );
    const best = tacks.map(({ id, name: own, loss }) =>
      row('bc-row', namedChip(id, own) + cell('bc-v tn', lossText(loss, kn) + unit)),
    );
    const hint = `<span class="bc-hint">${t('speed lost')}</span>`;
    this.overlay.write(
      'bc-train',
      `<div class="bc-h"><span>${t('Fastest now')}</span></div>${fast.join('')}` +
        `<div class="bc-h" style="margin-top:calc(14 * var(--s))"><span>${t('Best tack')}</span>${hint}</div>` +
        (best.join('') || `<div class="bc-empty">${t('No tacks yet')}</div>`),
    );

    function namedChip(id: string, own: string): string {
      return chip(tvs.colorOfId(id) ?? '') + name(own, NAME_LETTERS);
    }
  }
}
