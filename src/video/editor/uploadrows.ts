/*
 * Describes the rows for files being added, one for each file and one for all together, in the
 * form that Rows draws. What decides a row's controls goes into `from`, and a change there makes
 * the element anew. Progress changes far more often, so it is left to `paint`, which writes into
 * the element that stands and leaves its buttons and focus alone. The buttons and boat choices act
 * on the uploads, and their effect shows when rows are next described and drawn.
 */
import { timeFromName } from '#base/cameratime';
import { make, setText } from '#base/elements';
import { t } from '#texts/lang';
import { timeInZone } from '../clips/times';
import { batchProgress, batchText } from '../upload/batch';
import { fileProblem, megabytes, zoneOffset } from '../upload/file';
import { isUnderWay, type UploadItem } from '../upload/item';
import { actions, boatChoice, button, line } from './controls';
import type { Desk } from './desk';
import type { Row } from './rows';

/** All added files together, when there are several. */
export function batchRow({ uploads, page }: Desk): Row {
  const { items, boat } = uploads;
  const ready = items.filter(({ state }) => state === 'ready');
  // One ready file without a boat is enough to disable the button for all of them.
  const lacksBoat = ready.some((item) => !item.boat);
  const hasUnderWay = items.some(isUnderWay);
  return {
    key: 'batch',
    from: [ready.length, lacksBoat, hasUnderWay, boat, page.roster()],
    make() {
      const choice = boatChoice({
        label: t('Filmed from (all files)'),
        roster: page.roster(),
        chosen: boat,
        choose: (chosen) => uploads.chooseBoat(chosen),
      });
      const sendAll = button(
        t('Upload all ({n})', { n: ready.length }),
        () => uploads.send(ready),
        'primary',
      );
      sendAll.disabled = lacksBoat;
      const cancel = button(t('Cancel all'), () => void uploads.cancelAll());
      return make(
        'div',
        { className: 'row' },
        ...(ready.length ? [choice] : []),
        line('', 'quiet progress'),
        make('progress', { max: 100 }),
        actions(ready.length > 0 && sendAll, hasUnderWay && cancel),
      );
    },
    paint(row) {
      const { total, percent } = batchProgress(items);
      // With a total of 0 there is no share to show, so the bar is hidden and the text stands
      // alone.
      paintProgress(row, batchText(items), total ? percent : null);
    },
  };
}

/** One added file. */
export function uploadRow(item: UploadItem, { uploads, page }: Desk): Row {
  const { file, state, boat, error, key } = item;
  const head = () =>
    make('div', { className: 'head' }, line(`⬆ ${file.name}`), make('small', {}, megabytes(file.size)));
  const drop = () => uploads.remove(item);
  const remove = () => button(t('Remove'), drop);
  const row = (...parts: HTMLElement[]) => make('div', { className: 'row' }, head(), ...parts);

  // The boat is part of `from`: once the item has another, the row is made anew, and Upload is
  // enabled if there is one.
  if (state === 'ready') {
    const choose = (chosen: string | null) => uploads.chooseBoatOf(item, chosen);
    return {
      key,
      from: [state, boat, page.roster()],
      make() {
        const send = button(t('Upload'), () => uploads.send([item]), 'primary');
        send.disabled = !boat;
        const choice = boatChoice({ label: t('Filmed from'), roster: page.roster(), chosen: boat, choose });
        return row(choice, line(startHint(file), 'quiet'), actions(send, remove()));
      },
    };
  }
  if (state === 'error') {
    // A problem with the file itself goes before the upload's error and takes away Try again,
    // since sending the same file would meet it again.
    const problem = fileProblem(file);
    const again = () => button(t('Try again'), () => uploads.send([item]), 'primary');
    return {
      key,
      from: [state, problem, error],
      make: () =>
        row(line(problem ?? (error || t('Upload failed')), 'bad'), actions(!problem && again(), remove())),
    };
  }
  // Waiting, uploading and finishing all give false here, so the row and its Cancel button stay
  // through them. Only entering or leaving the queue makes it anew.
  const isQueued = state === 'queued';
  return {
    key,
    from: isQueued,
    make() {
      const cancel = button(t('✕ Cancel'), drop);
      cancel.setAttribute('aria-label', t('Cancel the upload'));
      return row(make('progress', { max: 100 }), line('', 'quiet progress'), actions(cancel));
    },
    paint(element) {
      if (isQueued) {
        const name = boat ? page.nameOf(boat) : '?';
        paintProgress(element, t('waiting its turn · {boat}', { boat: name }), null);
        return;
      }
      // An empty file is divided by 1 and gives 0, not NaN. Rounding down keeps 100 for when all
      // is sent: 999 of 1000 bytes is 99.
      const percent = Math.floor((100 * item.sent) / Math.max(1, file.size));
      const text = t('{what} · {sent} of {total}', {
        what: doing(item, percent),
        sent: megabytes(item.sent),
        total: megabytes(file.size),
      });
      paintProgress(element, text, percent);
    },
  };
}

/** `percent` null: no bar. */
function paintProgress(row: HTMLElement, text: string, percent: number | null): void {
  // The class finds the line of text, the tag name below finds the bar. A row painted here must
  // have been made with both.
  setText(row.querySelector('.progress')!, text);
  const bar = row.querySelector('progress')!;
  bar.hidden = percent === null;
  // A bar that was never given a value keeps moving. At 0 % it stays so, as the first piece can take a minute.
  if (percent !== null && bar.value !== percent) bar.value = percent;
}

function doing({ state, isBusy, retryIn: n }: UploadItem, percent: number): string {
  if (state === 'finishing') return t('finishing…');
  if (state !== 'waiting') return t('uploading {pct} %', { pct: percent });
  if (isBusy) {
    // No seconds are named when the wait is 0 or not set.
    return n ? t('the server is busy — retrying in {n} s', { n }) : t('the server is busy — retrying');
  }
  return n ? t('connection lost — retrying in {n} s', { n }) : t('connection lost — retrying');
}

/** Where the clip's start will come from, as far as one can tell from outside. */
function startHint(file: File): string {
  // A time in the file's name wins over the date it was saved. It is compared with null because 0
  // is a moment too, whereas a saved date of 0 counts as none.
  const named = timeFromName(file.name, zoneOffset(file));
  if (named !== null) return t('starts about {time} (from the file name)', { time: timeInZone(named) });
  if (!file.lastModified) return t('its start is read from the video');
  const time = timeInZone(file.lastModified);
  return t('the file was saved at {time}; its start is read from the video', { time });
}
