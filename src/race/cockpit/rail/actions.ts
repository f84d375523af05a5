import { clamp } from '#base/numbers';
import type { Race } from '#race/sim/race';
import { t } from '#texts/strings';
import type { Around } from '../around';
import type { PlayerHail } from '../hails/hails';

/** What an action works on: the player's boat, and the page around it. */
interface Helm extends Pick<Around, 'world' | 'toast'> {
  readonly race: Race;
  /** The player trims and hikes. */
  readonly sailor: boolean;
  hail(kind: PlayerHail): void;
  togglePhone(): void;
}

const DEPOWER_STEP = 0.25;

/** What keys and buttons do to the boat. Each one sees for itself whether this boat and its sailor can do that. */
const ACTIONS: Readonly<Record<string, (helm: Helm) => void>> = {
  pump({ race, sailor, world, toast }) {
    if (!sailor) return;
    race.press('pump');
    world.crewAct('me', 'pump');
    toast(t('fbPump'), 700);
  },

  flatten({ race }) {
    race.press('flatten');
  },

  bailTap({ race, sailor, world, toast }) {
    const { water } = race.cls;
    const { st } = race.me;
    if (!sailor || !water || st.capsized > 0) return;
    race.press('bail');
    world.crewAct('me', 'bail');
    toast(t('fbBail', { p: Math.max(0, percent(st.water - water.tap)) }), 800);
  },

  rightTap({ race }) {
    if (race.cls.capsize && race.me.st.capsized > 0) race.press('right');
  },

  board({ race, sailor, toast }) {
    if (!sailor || !race.cls.board) return;
    const { input } = race;
    input.board = !input.board;
    toast(t(input.board ? 'fbBoardUp' : 'fbBoardDown'), 1600);
  },

  reef(helm) {
    const { race, sailor, toast } = helm;
    const { input, cls } = race;
    if (cls.reef) {
      input.reef = !input.reef;
      toast(t(input.reef ? 'fbReefIn' : 'fbReefOut'), 2400);
    } else if (cls.depowerToggle && sailor) {
      flattenSail(helm);
    }
  },

  flatSail: flattenSail,
  depUp: (helm) => depower(helm, DEPOWER_STEP),
  depDown: (helm) => depower(helm, -DEPOWER_STEP),

  hail1: (helm) => helm.hail('starboard'),
  hail2: (helm) => helm.hail('room'),
  hail3: (helm) => helm.hail('protest'),

  lookLock({ world, toast }) {
    toast(t(world.lookLock() ? 'lookLocked' : 'lookFree'), 1600);
  },

  phone: (helm) => helm.togglePhone(),
};

/** Does what a key or button asks for; false when it is not the boat's matter. */
export function act(name: string, helm: Helm): boolean {
  if (!Object.hasOwn(ACTIONS, name)) return false;
  ACTIONS[name]!(helm);
  return true;
}

function flattenSail({ race: { input }, toast }: Helm): void {
  input.depower = input.depower > 0.5 ? 0 : 1;
  toast(t(input.depower ? 'fbFlatOn' : 'fbFlatOff'), 1800);
}

function depower({ race: { input, cls }, sailor, toast }: Helm, change: number): void {
  if (!sailor || !cls.depower || cls.depowerToggle) return;
  input.depower = clamp(input.depower + change, 0, 1);
  toast(t('fbDepower', { p: percent(input.depower) }), 1000);
}

function percent(share: number): number {
  return Math.round(share * 100);
}
