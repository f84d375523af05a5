/*
 * Turns the state of the race and the coach's message into a column of cards. Each card is a part
 * whose height is settled when it is made, while its painting waits until its place or its `shows`
 * has changed. A card starts where the one before it ends, so they must be made from the top down:
 * at most one for the race, then the coach's.
 */
import type { PhoneRace } from '../data';
import { fmtClock } from '../format';
import { DP_W, type Font, INK, lineAround, MARGIN, mono, RADIUS, SAFE_TOP, sans } from './look';
import type { Part } from './parts';
import type { Pen } from './pen';
import type { Scene } from './scene';

const GAP = 6;
const W = DP_W - 2 * MARGIN;
const PADDING = 14;
/** The last minute before the gun stands out. */
const LAST_MS = 60_000;
const COUNTDOWN = { title: sans(26, 700), clock: mono(128, 700), h: 150, middle: 90 };
const RACING = { title: sans(26, 700), clock: mono(54, 700), least: 68, line: 30 };
const COACH = { font: sans(22, 700), line: 28 };

interface Look {
  fill: string;
  color: string;
  isOutlined?: boolean;
}
const CALM: Look = { fill: INK.card, color: INK.ink, isOutlined: true };
const URGENT: Look = { fill: INK.gold, color: INK.onGold };
const OVER: Look = { fill: INK.alarm, color: INK.white };

/** What the race and the coach have to say, from the top down. */
export function banners(pen: Pen, { data: { race, coachMsg }, t }: Scene): Part[] {
  const parts: Part[] = [];
  // The first part starts at 28, under the phone's own row. A countdown ends at 28 + 6 + 150 =
  // 184, and a coach's card after it has that as its top.
  const add = (make: (top: number) => Part) => parts.push(make(parts.at(-1)?.bottom ?? SAFE_TOP));
  if (race?.kind === 'countdown') add((top) => countdown(race, t, top));
  if (race?.kind === 'racing') add((top) => racing(pen, race, t, top));
  if (race?.kind === 'finished') add((top) => lines(pen, `🏁 ${t('ph_rb_finished')}`, CALM, top));
  if (coachMsg) add((top) => lines(pen, `📣 ${coachMsg}`, URGENT, top));
  return parts;
}

/** Nothing matters more before the start, so it is the largest. */
function countdown({ msToGun = 0 }: PhoneRace, t: Scene['t'], top: number): Part {
  // Rounded up, so that the count reaches zero only at the gun: with 400 ms left it is still 1. A
  // missing time counts as 0 and so looks urgent.
  const clock = fmtClock(Math.ceil(msToGun / 1000));
  const title = t('ph_rb_start_in');
  const look = msToGun <= LAST_MS ? URGENT : CALM;
  return {
    top,
    bottom: top + GAP + COUNTDOWN.h,
    shows: `${title}\n${clock}\n${look.fill}`,
    paint(pen) {
      paintCard(pen, top, COUNTDOWN.h, look);
      const { color } = look;
      const titleLook = { font: COUNTDOWN.title, color, align: 'center', maxWidth: W - 2 * PADDING } as const;
      pen.text(title, DP_W / 2, top + GAP + 28, titleLook);
      const font = fitting(pen, clock, COUNTDOWN.clock, W - 2 * PADDING);
      pen.text(clock, DP_W / 2, lineAround(top + GAP + COUNTDOWN.middle, font), {
        font,
        color,
        align: 'center',
      });
    },
  };
}

function racing(pen: Pen, { raceMs = 0, ocs }: PhoneRace, t: Scene['t'], top: number): Part {
  // Rounded down, unlike the countdown: a second counts once it has passed.
  const clock = fmtClock(Math.floor(raceMs / 1000));
  const clockW = pen.width(clock, RACING.clock);
  const title = t(ocs ? 'ph_rb_ocs' : 'ph_rb_racing');
  // Three paddings: one at each side and one between title and clock. Digits all measure alike, so
  // a tick alone does not wrap the title anew.
  const wrapped = pen.wrap(title, W - 3 * PADDING - clockW, RACING.title);
  // One line asks for 44 and gets the least height of 68; two lines ask for 74.
  const h = Math.max(RACING.least, wrapped.length * RACING.line + PADDING);
  // `ocs` picks the title as well, so the title in `shows` stands for the colours too.
  const look = ocs ? OVER : CALM;
  return {
    top,
    bottom: top + GAP + h,
    shows: `${title}\n${clock}`,
    paint() {
      paintCard(pen, top, h, look);
      const middle = top + GAP + h / 2;
      const { color } = look;
      paintLines(pen, wrapped, middle, RACING.title, RACING.line, color);
      const clockLook = { font: RACING.clock, color, align: 'right' } as const;
      pen.text(clock, DP_W - MARGIN - PADDING, lineAround(middle, RACING.clock), clockLook);
    },
  };
}

function lines(pen: Pen, text: string, look: Look, top: number): Part {
  const wrapped = pen.wrap(text, W - 2 * PADDING, COACH.font);
  // One line makes a card of 42, two make 70.
  const h = wrapped.length * COACH.line + PADDING;
  return {
    top,
    bottom: top + GAP + h,
    shows: text,
    paint() {
      paintCard(pen, top, h, look);
      paintLines(pen, wrapped, top + GAP + h / 2, COACH.font, COACH.line, look.color);
    },
  };
}

function paintCard(pen: Pen, top: number, h: number, { fill, color, isOutlined }: Look): void {
  pen.rrect(MARGIN, top + GAP, W, h, RADIUS);
  pen.fill(fill);
  // Filling leaves the path in place, so the outline runs along the same edge.
  if (isOutlined) pen.stroke(color);
}

function paintLines(
  pen: Pen,
  wrapped: string[],
  middle: number,
  font: Font,
  lineH: number,
  color: string,
): void {
  // Centres the whole block, not its first line: two lines of 30 around a middle of 100 have their
  // own middles at 85 and 115.
  const first = lineAround(middle - ((wrapped.length - 1) * lineH) / 2, font);
  wrapped.forEach((line, i) => {
    pen.text(line, MARGIN + PADDING, first + i * lineH, { font, color });
  });
}

function fitting(pen: Pen, text: string, font: Font, maxWidth: number): Font {
  // Shrinks but never enlarges. Width grows in step with size, so one step is enough: a text 400
  // wide at size 128 gets size 113.92 for a limit of 356.
  return { ...font, size: font.size * Math.min(1, maxWidth / pen.width(text, font)) };
}
