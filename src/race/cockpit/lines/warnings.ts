import type { Race } from '#race/sim/race';
import { t } from '#texts/strings';
import type { Around } from '../around';

const STAMINA = { tired: 0.12, rested: 0.5 };
const WATER = { high: 0.12, full: 0.5, dry: 0.03 };
/** Heeled within this of the rail's dip, a boat still takes water in, degrees. */
const NEAR_RAIL = 4;

/** What is said once, and again only after it was over in between. */
export class Warnings {
  private tired = false;
  private water = false;

  constructor(private readonly say: Around['say']) {}

  reset(): void {
    this.tired = this.water = false;
  }

  update({ me, cls, assist }: Race): void {
    const { stamina, water, heel, capsized } = me.st;
    const isSailor = assist === 'sailor';
    if (stamina > STAMINA.rested) this.tired = false;
    if (isSailor && stamina < STAMINA.tired && !this.tired) {
      this.tired = true;
      this.say(t('m_tired'), 'rule', 2600);
    }
    if (water < WATER.dry) this.water = false;
    if (!cls.water || water <= WATER.high || capsized > 0 || this.water) return;
    this.water = true;
    const isSwamped = water > WATER.full && Math.abs(heel) < cls.water.at - NEAR_RAIL;
    // With easy steering the crew bails by itself: the Bail button that this warning names is not there.
    if (isSwamped && !isSailor) return;
    this.say(t(isSwamped ? 'm_swamped' : 'm_waterIn'), 'rule', 2800);
  }
}
