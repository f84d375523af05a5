import { finiteNumber } from '#base/numbers';
import { t } from '#texts/lang';
import type { ConfirmText, SailEndCut, SailStartCut } from './types';

/** A sail cut hides what was recorded after (end) or before (start) a moment; nothing is deleted.
 *  `time` is a moment as the page shows it, `who` a boat's name or null for the whole session. */

type ServerRecord = Readonly<Record<string, unknown>>;

/** A boat's end cut, from its row. */
export function cutOf(row: ServerRecord | null | undefined): SailEndCut {
  return {
    own: finiteNumber(row?.sail_end_ms),
    eff: finiteNumber(row?.sail_end_eff_ms),
    auto: row?.sail_end_source === 'auto',
    why: typeof row?.sail_end_why === 'string' ? row.sail_end_why : '',
  };
}

export function sessionCutOf(bounds: ServerRecord | null | undefined): SailEndCut {
  const cut = cutOf(bounds);
  return { ...cut, eff: cut.own };
}

/** Whether the server knows start cuts: it then sends the key, even as null. */
export function startSupported(rows: readonly unknown[] | null | undefined): boolean {
  return !!rows?.some(knowsStart);
}

function knowsStart(row: unknown): row is ServerRecord {
  return typeof row === 'object' && row !== null && 'sail_start_ms' in row;
}

export function startOf(row: ServerRecord | null | undefined): SailStartCut | null {
  if (!knowsStart(row)) return null;
  const eff = finiteNumber(row.sail_start_ms);
  return { own: row.sail_start_own === true ? eff : null, eff };
}

export function sessionStartOf(bounds: ServerRecord | null | undefined): SailStartCut {
  const eff = finiteNumber(bounds?.sail_start_ms);
  return { own: eff, eff };
}

export function endHereLabel(time: string): string {
  return t('End sailing here · {time}', { time });
}

export function startHereLabel(time: string): string {
  return t('Start sailing here · {time}', { time });
}

export interface CutLine {
  text: string;
  /** Whether a reset is offered beside it: a boat that follows the session's cut has none of its own. */
  reset: boolean;
}

export function cutLine(
  cut: SailEndCut | null | undefined,
  time: string,
  { boat = false }: { boat?: boolean } = {},
): CutLine | null {
  if (!cut || cut.eff === null) return null;
  if (cut.auto && cut.own !== null) {
    const text = cut.why
      ? t('Trimmed automatically at {time} — {why}', { time, why: cut.why })
      : t('Trimmed automatically at {time}', { time });
    return { text, reset: true };
  }
  if (boat && cut.own === null)
    return { text: t('Sailing ends {time} (the whole session’s)', { time }), reset: false };
  return { text: t('Sailing ends {time}', { time }), reset: true };
}

export function startLine(
  cut: SailStartCut | null | undefined,
  time: string,
  { boat = false }: { boat?: boolean } = {},
): CutLine | null {
  if (!cut || cut.eff === null) return null;
  if (boat && cut.own === null) {
    return { text: t('Sailing starts {time} (the whole session’s)', { time }), reset: false };
  }
  return { text: t('Sailing starts {time}', { time }), reset: true };
}

export function cutConfirm(time: string, who: string | null): ConfirmText {
  const hidden = who
    ? t(
        'Everything after {time} is hidden for {who} — the replay, debrief and statistics stop there. Nothing is deleted.',
        { time, who },
      )
    : t(
        'Everything after {time} is hidden for all boats — the replay, debrief and statistics stop there. Nothing is deleted.',
        { time },
      );
  return beforeCut(t('End sailing at {time}?', { time }), hidden);
}

export function startConfirm(time: string, who: string | null): ConfirmText {
  const hidden = who
    ? t(
        'Everything before {time} is hidden for {who} — the replay, debrief and statistics begin there. Nothing is deleted.',
        { time, who },
      )
    : t(
        'Everything before {time} is hidden for all boats — the replay, debrief and statistics begin there. Nothing is deleted.',
        { time },
      );
  return beforeCut(t('Start sailing at {time}?', { time }), hidden);
}

function beforeCut(title: string, hidden: string): ConfirmText {
  return { title, body: [hidden, t('You can reset it at any time.')], ok: t('Confirm') };
}

/** `sessionCut`: the session's own end cut as the page shows it, which the boat then follows. */
export function resetConfirm(
  time: string,
  who: string | null,
  { sessionCut = null }: { sessionCut?: string | null } = {},
): ConfirmText {
  if (!who)
    return beforeReset(
      t('Everything recorded after {time} shows again, for every boat without its own end.', { time }),
    );
  return beforeReset(
    sessionCut
      ? t('{who} follows the whole session’s end ({end}) again.', { who, end: sessionCut })
      : t('Everything {who} recorded after {time} shows again.', { who, time }),
  );
}

export function startResetConfirm(
  time: string,
  who: string | null,
  { sessionStart = null }: { sessionStart?: string | null } = {},
): ConfirmText {
  if (!who)
    return beforeReset(
      t('Everything recorded before {time} shows again, for every boat without its own start.', { time }),
    );
  return beforeReset(
    sessionStart
      ? t('{who} follows the whole session’s start ({start}) again.', { who, start: sessionStart })
      : t('Everything {who} recorded before {time} shows again.', { who, time }),
  );
}

function beforeReset(shown: string): ConfirmText {
  return { title: t('Show the hidden part again?'), body: [shown], ok: t('Reset') };
}

/** Request bodies; null resets the cut. */
export function cutBody(ms: number | null): { sail_end_ms: number | null } {
  return { sail_end_ms: wholeSecond(ms) };
}

export function startBody(ms: number | null): { sail_start_ms: number | null } {
  return { sail_start_ms: wholeSecond(ms) };
}

function wholeSecond(ms: number | null): number | null {
  return ms === null ? null : Math.round(ms / 1000) * 1000;
}

/** Why a cut cannot be set at the playhead, or null when it can. `cuts` are those in force. */
export function cutGuard(
  kind: 'start' | 'end',
  at: number,
  { start = null, end = null }: { start?: number | null; end?: number | null },
  format: (ms: number) => string = String,
): string | null {
  if (kind === 'start' && end !== null && at >= end) {
    return t(
      'The playhead is at or after the end of sailing ({time}) — move it earlier to start sailing here.',
      {
        time: format(end),
      },
    );
  }
  if (kind === 'end' && start !== null && at <= start) {
    return t(
      'The playhead is at or before the start of sailing ({time}) — move it later to end sailing here.',
      {
        time: format(start),
      },
    );
  }
  return null;
}

const NO_SUCH_ADDRESS = new Set([404, 405, 501]);
const UNKNOWN_FIELD = /unknown|unexpected|not allowed|not permitted|extra field|extra key|no such/i;

/** Whether a refused start cut means that the server knows no start cuts, rather than that the time is wrong. */
export function startUnsupported(status: number, detail = ''): boolean {
  return NO_SUCH_ADDRESS.has(status) || (status === 422 && UNKNOWN_FIELD.test(detail));
}
