/*
 * Holds the sentences for merging, stopping and deleting sessions: what to confirm beforehand and
 * what to say after a failure. The functions only choose and fill texts, and send nothing. Each
 * looks its words up through `t` when it is called, so a text that was built before a change of
 * language has to be built again. Missing names get a general word and missing boat counts are
 * shown as 0.
 */
import type { ConfirmText } from '#session/types';
import { t } from '#texts/lang';

/** The service keeps a deleted session for so long. */
export const DELETE_KEEP_DAYS = 60;

/**
 * `boats` may be absent or null, and the texts treat both alike.
 */
interface Named {
  name: string;
  boats?: number | null;
}

/**
 * The two fallback names differ so that the sentence stays readable when neither session has a
 * name: “session” moves into “this session”.
 */
export function mergeText(source: Named, target: Named): string {
  return t(
    '{a}’s boats ({n}) and their tracks move into {b}. {a} disappears from the list. You can undo this.',
    {
      a: source.name || t('session'),
      n: source.boats ?? 0,
      b: target.name || t('this session'),
    },
  );
}

/** Why two sessions were not merged, or not parted; `status` 0 is no answer. */
export function mergeError(status: number, undo = false): string {
  // 409 also stands for a write that was answered with `ok: false`, because `write` turns that
  // into a `ServiceError` of 409. `undo` changes the words for 409, 422 and the statuses not
  // listed: 500 gives “Merge failed (500).” or, when undoing, “Undo failed (500).”
  switch (status) {
    case 401:
      return t('Sign in again to do this.');
    case 403:
      return t('Only an editor of both sessions can merge them.');
    case 404:
      return t('That session no longer exists.');
    case 409:
    case 422:
      return undo
        ? t('Nothing to undo: it is not merged any more.')
        : t('These two sessions cannot be merged (one of them is already merged into another).');
    case 0:
      return t('No connection — nothing was changed.');
    default:
      return undo ? t('Undo failed ({status}).', { status }) : t('Merge failed ({status}).', { status });
  }
}

/** Why a session was not stopped, or not deleted or restored. */
export function manageError(status: number, what: 'stop' | 'delete'): string {
  // `what` matters only for 403 and for statuses not listed; the other answers read the same for
  // both actions.
  switch (status) {
    case 401:
      return t('Sign in again to do this.');
    case 403:
      return what === 'stop'
        ? t('Only the session’s creator, a coach of its club or an admin can end it')
        : t('Only the session’s creator, a coach of its club or an admin can delete it.');
    case 404:
      return t('That session no longer exists.');
    case 409:
      return t('Another phone controls this session');
    case 0:
      return t('No connection — nothing was changed.');
    default:
      return what === 'stop'
        ? t('Stop failed ({status}).', { status })
        : t('Delete failed ({status}).', { status });
  }
}

/** `sending`: boats whose phones send right now; null when nobody knows. */
export function stopText({ name, boats }: Named, sending: number | null): ConfirmText {
  // `sending` is compared with null and not tested for truth, because 0 is an answer of its own:
  // it gives “Boats sending now: 0.”, while null falls back to the number of boats in the session.
  return {
    title: t('Stop “{name}”?', { name: name || t('session') }),
    body: [
      t(
        'This ends the session for everyone. Every phone still recording in it stops recording for this session and keeps what it recorded; phones hear it within seconds.',
      ),
      t(
        'Then the server prepares the corrected tracks and the debrief. A stopped session cannot be started again: a new outing needs a new session.',
      ),
      sending === null ? t('Boats: {n}.', { n: boats ?? 0 }) : t('Boats sending now: {n}.', { n: sending }),
    ],
    ok: t('Stop session'),
  };
}

/** What goes with a session, as far as it is known. */
export interface Contents {
  /**
   * An empty date is left out of the text. A count that is undefined is left out as well, but a
   * count of 0 is shown.
   */
  date: string;
  photos?: number;
  videos?: number;
}

export function deleteText({ name, boats }: Named, { date, photos, videos }: Contents): ConfirmText {
  // Empty strings are filtered out before joining: no date, 3 boats, 0 photos and unknown videos
  // give “Boats: 3 · Photos: 0”.
  const facts = [
    date,
    t('Boats: {n}', { n: boats ?? 0 }),
    photos === undefined ? '' : t('Photos: {n}', { n: photos }),
    videos === undefined ? '' : t('Videos: {n}', { n: videos }),
  ];
  return {
    title: t('Delete “{name}”?', { name: name || t('session') }),
    body: [
      facts.filter(Boolean).join(' · '),
      t(
        'It disappears from every list, and its replay, debrief, photos and videos stop opening for everyone but an admin.',
      ),
      t('It is kept for {days} days and an admin can restore it; after that it is removed for good.', {
        days: DELETE_KEEP_DAYS,
      }),
    ],
    ok: t('Delete session'),
  };
}
