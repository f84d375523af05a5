/*
 * Turns a race event into the message that the player reads, or into null when there is nothing to
 * say. Events of the player's own boat are looked up by kind in a table of small functions; of
 * other boats' events only a foul against the player gives a message. Nothing is shown or
 * remembered here: the caller does that, and keeps to everyS.
 */
import type { Race } from '#race/sim/race';
import type { RaceEvent, RaceEventKind } from '#race/sim/types';
import { ruleText } from '#texts/ruletext';
import { t } from '#texts/strings';
import type { Look } from '../chrome/notes';

export interface Message {
  text: string;
  look: Look | 'toast';
  ms: number;
  /** Not again within so many seconds of the race. */
  everyS?: number;
}

type Tell = (event: RaceEvent) => Message | null;

/**
 * The text is looked up when the event happens, not when the table is built, so it follows the
 * language in use at that moment.
 */
const plain =
  (key: string, look: Message['look'], ms: number): Tell =>
  () => ({ text: t(key), look, ms });

/**
 * A kind that is not listed gives no message.
 */
const MINE: Partial<Record<RaceEventKind, Tell>> = {
  ocs: plain('m_ocs', 'rule', 5000),
  ocsClear: plain('m_ocsClear', 'good', 2500),
  started: plain('m_started', 'good', 1800),
  rounded: ({ gate }) => ({ text: t(gate ? 'm_gate' : 'm_rounded'), look: 'good', ms: 2000 }),
  wrongWay: plain('m_wrongWay', 'rule', 4500),
  aground: plain('m_aground', 'rule', 3500),
  righted: plain('m_righted', 'good', 2000),
  broach: plain('m_broach', 'rule', 4000),
  foul: (event) => ({
    text: `${t('m_foulYou', { rule: ruleOf(event) })} ${t('m_penalty')}`,
    look: 'rule',
    ms: 6000,
  }),
  penaltyDone: plain('m_penaltyDone', 'good', 2000),
  keepClear: (event) => ({
    text: t('m_keepClear', { rule: ruleOf(event) }),
    look: 'rule',
    ms: 3000,
    everyS: 8,
  }),
  // The caller counts the 30 seconds per kind and what, so a tip about another movement is not
  // held back by this one.
  k42tip: ({ what }) => ({ text: t(`k42tip_${what}`), look: 'rule', ms: 6000, everyS: 30 }),
  bump: plain('m_collide', 'toast', 900),
  finished: plain('m_finished', 'big good', 2500),
};

/** What the player reads about an event; null for nothing. */
export function messageOf(event: RaceEvent, { boats }: Pick<Race, 'boats'>): Message | null {
  if (event.mine) return MINE[event.kind]?.(event) ?? null;
  if (event.kind !== 'foul' || !event.victimMine) return null;
  // The boat is named by its sail; if no boat has the event's id, a question mark stands in.
  const who = boats.find(({ id }) => id === event.id)?.sail ?? '?';
  return { text: t('m_foulOther', { who, rule: ruleOf(event) }), look: 'rule', ms: 3500 };
}

function ruleOf({ rule }: RaceEvent): string {
  return ruleText(rule ?? '');
}
