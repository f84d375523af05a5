/*
 * Checks which boat `mainBoat` names, depending on the filming boat's role and the second.
 */
import { expect, test } from 'vitest';
import { mainBoat } from './inview';

test('a clip is about the boat that filmed it, or what a coach filmed just then', () => {
  const in_view = [
    { boat: 'coach', from: 0, to: 9 },
    { boat: 'a', from: 0, to: 3 },
    { boat: 'b', from: 5, to: 9 },
  ];
  const roleOf = (id: string) => (id === 'coach' ? id : 'sailor');
  const about = (boat: string, second: number, spans = in_view) =>
    mainBoat({ boat, in_view: spans }, second, roleOf);
  // At 6 s only b's span fits; at 60 s none does, so the first other boat, a, is taken.
  expect([about('b', 1), about('coach', 6), about('coach', 60), about('coach', 0, [])]).toEqual([
    'b',
    'b',
    'a',
    'coach',
  ]);
});
