import { expect, test } from 'vitest';
import { Race } from '#race/sim/race';
import type { Course, RaceOptions, RecordedBoat } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import type { LabelledGhost } from '../piece';
import { drawnMarks, raceRoster } from './roster';

const race = (more: Partial<RaceOptions> = {}) =>
  new Race({ venue: 'trakai', map: openWater(600), seed: 7, windParams: '300,10,n,n', nAI: 1, ...more });

const rows = (it: Race, ghosts: LabelledGhost[] = []) =>
  raceRoster(it, ghosts, drawnMarks(it.course)).map(({ id, name, model, role }) =>
    [id, name, model, role].join(),
  );

test('a race shows its boats, its ghosts and the marks that do not drive themselves', () => {
  const it = race({ fmt: 'quick', player: { sail: '7', nation: 'LTU' } });
  it.autoIds = ['W'];
  const ghosts = [{ label: 'Best' }, { label: 'Last' }] as LabelledGhost[];
  expect(rows(it, ghosts)).toEqual([
    'me,You,optimist,sailor',
    `ai0,${it.boats[1]!.sail},optimist,sailor`,
    'ghost0,Best,optimist,sailor',
    'ghost1,Last,optimist,sailor',
    'mark-G1,Finish,buoy,buoy',
    'mark-G2,Finish,buoy,buoy',
    'mark-pin,Pin,buoy,buoy',
    'mark-boat,Start,motorboat,committee',
  ]);
  expect(raceRoster(it, [], [])[0]!.sail).toBe('LTU 7');
});

test('on a recorded course the recorded committee boat holds the line', () => {
  const { course } = race();
  const { pin, boat, W } = course.marks;
  const generic: Course = {
    ...course,
    generic: true,
    marks: { a: { ...W!, id: 'a', name: 'A' }, pin: pin!, boat: boat! },
  };
  const committee = {
    id: 'r:c',
    name: 'Jury',
    model: 'motorboat',
    pose: () => null,
  } as unknown as RecordedBoat;
  const marksOf = (more: Partial<RaceOptions>) =>
    rows(race({ nAI: 0, course: generic, ...more })).filter((row) => !row.startsWith('me'));
  expect(marksOf({})).toEqual([
    'mark-a,A,buoy,buoy',
    'mark-pin,Pin,buoy,buoy',
    'mark-boat,Start,motorboat,committee',
  ]);
  expect(marksOf({ recorded: [committee] })).toEqual([
    'r:c,Jury,motorboat,committee',
    'mark-a,A,buoy,buoy',
    'mark-pin,Pin,buoy,buoy',
  ]);
});
