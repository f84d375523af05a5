import { expect, test } from 'vitest';
import { type FlowInput, flowState, makeFlow } from './flow';

const REACHING: FlowInput = {
  aws: 6,
  trimErr: 0,
  irons: false,
  capsized: false,
  twa: 60,
  noGo: 40,
  tack: 0,
  pairOffset: 0,
  leechOffset: 0,
  blanket: 0,
};

test.each<[state: Partial<FlowInput>, word: string]>([
  [{}, 'good'],
  [{ trimErr: 6 }, 'good'],
  [{ trimErr: 6.1 }, 'luff'],
  [{ trimErr: -7.6 }, 'good'],
  [{ trimErr: -7.7 }, 'stall'],
  // Pinching luffs a sail that is trimmed well; an eased one luffs sooner.
  [{ twa: -46 }, 'good'],
  [{ twa: 44 }, 'good'],
  [{ twa: 40 }, 'luff'],
  [{ twa: 115 }, 'stall'],
  [{ twa: -116 }, 'run'],
  [{ aws: 0.79 }, 'limp'],
  [{ aws: 0.8 }, 'good'],
  [{ irons: true, trimErr: 20 }, 'limp'],
  [{ capsized: true, trimErr: -20 }, 'limp'],
  [{ tack: 0.6 }, 'tack'],
  // In the mainsail's lee, which is no mistake of the crew's.
  [{ twa: 150, blanket: 1 }, 'run'],
])('%o reads "%s"', (state, word) => {
  expect(flowState({ ...REACHING, ...state }, makeFlow()).word).toBe(word);
});

test('a record is filled anew whatever it held', () => {
  const flow = flowState({ ...REACHING, capsized: true }, makeFlow());
  expect(flowState(REACHING, flow)).toEqual(flowState(REACHING, makeFlow()));
});
