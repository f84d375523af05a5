import { make, setText } from '#base/elements';
import type { MinuteBar } from '#race/recorded/fleet/busy';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import type { OpenedSession } from './opened';
import { momentText } from './times';

const MINUTE_MS = 60_000;
const MOST_BARS = 120;
/** Per cent of the chart's height. */
const BAR = { least: 8, more: 92 };

/** When a free sail begins: a slider over the minutes, with how many boats were sailing. */
export function drawMoment(card: HTMLElement, { data, overview, choice }: OpenedSession): void {
  const { start, end } = data.meta;
  const time = make('b');
  const slider = make('input', { type: 'range', ariaLabel: t('sessMoment') });
  // The limits first: they would cut the value.
  slider.min = String(start);
  slider.max = String(Math.max(start + MINUTE_MS, end - MINUTE_MS));
  slider.step = String(MINUTE_MS);
  const choose = (at: number) => {
    choice.at = at;
    setText(time, `${t('sessStartAt')} ${momentText(at)}`);
    slider.ariaValueText = momentText(at);
  };
  slider.value = String(choice.at);
  slider.addEventListener('input', () => choose(slider.valueAsNumber));
  choose(choice.at);

  const { busiest } = overview;
  const toBusiest = () => {
    slider.value = String(busiest);
    choose(slider.valueAsNumber);
  };
  const bars = make('div', { className: 'bars', ariaHidden: 'true' }, ...barsOf(overview.bars));
  card.append(
    make('p', { className: 'moment' }, time, make('small', { textContent: t('sessMomentHint') })),
    make('div', { className: 'moments' }, bars, slider),
  );
  if (busiest !== null) card.append(chipBtn(t('sessBusiest'), false, toBusiest));
}

/** Few enough to be told apart: each stands for the busiest of its minutes. */
function barsOf(minutes: readonly MinuteBar[]): HTMLElement[] {
  const group = Math.ceil(minutes.length / MOST_BARS);
  const most = Math.max(1, ...minutes.map(({ n }) => n));
  const bars: HTMLElement[] = [];
  for (let i = 0; i < minutes.length; i += group) {
    const n = Math.max(...minutes.slice(i, i + group).map((minute) => minute.n));
    const bar = make('i', { className: n ? '' : 'none' });
    bar.style.height = `${Math.round(BAR.least + (BAR.more * n) / most)}%`;
    bars.push(bar);
  }
  return bars;
}
