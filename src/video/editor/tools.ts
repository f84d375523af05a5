/*
 * Builds the tools under an unfolded clip, choosing them by its status and sound. Changes go out
 * through the desk's edits. Hiding, silencing and deleting take two steps: the first button only
 * records an open question in the desk's questions and reports a change, and a later build then
 * draws the question with its two answers in the button's place.
 */
import { make } from '#base/elements';
import { t } from '#texts/lang';
import type { Clip } from '../types';
import { actions, boatChoice, button, line } from './controls';
import type { Desk } from './desk';
import type { Question } from './questions';

/** Seconds by which a clip is moved in time. */
const SHIFTS = [-5, -0.5, 0.5, 5];

/** What an editor unfolds below a clip. */
export function clipTools(clip: Clip, desk: Desk): HTMLElement {
  const { status, can_undo, has_audio, audio_removing } = clip;
  const isPlaced = status === 'ready' || status === 'needs_time';
  const canMove = isPlaced || status === 'review';
  const undo = () => void desk.edits.change(clip, { undo: true }, t('Back as it was'));
  // Conditions that fail leave a falsy entry, which the filter below drops. A queued, processing
  // or failed clip is thus left with Delete alone, and one in review gets no shifts, undo or
  // hiding.
  const tools = [
    can_undo && isPlaced && button(t('↶ Undo the last change'), undo, 'primary'),
    status === 'ready' && shifts(clip, desk),
    canMove && filmedFrom(clip, desk),
    isPlaced && asking(clip, desk, 'hide'),
    canMove && audio_removing && line(t('Removing the sound…'), 'quiet'),
    canMove && !audio_removing && has_audio && asking(clip, desk, 'silence'),
    asking(clip, desk, 'delete'),
  ];
  return make('div', { className: 'tools' }, ...tools.filter((tool) => !!tool));
}

function shifts(clip: Clip, { edits }: Desk): HTMLElement {
  const group = actions(
    ...SHIFTS.map((shift_s) => {
      // The label has its own sign, so the number goes in without one: -0.5 is shown as −0.5 s,
      // while the edit is sent the signed -0.5.
      const n = Math.abs(shift_s);
      const by = `${shift_s < 0 ? '−' : '+'}${n} s`;
      const move = () =>
        void edits.change(clip, { shift_s }, t('Moved {by} — placing the clip again', { by }));
      const title =
        shift_s < 0 ? t('Move the clip earlier by {n} s', { n }) : t('Move the clip later by {n} s', { n });
      return Object.assign(button(by, move), { title });
    }),
  );
  group.role = 'group';
  group.setAttribute('aria-label', t('Move the clip in time'));
  return group;
}

function filmedFrom(clip: Clip, { edits, page }: Desk): HTMLElement {
  return boatChoice({
    label: t('Filmed from'),
    roster: page.roster(),
    chosen: clip.boat,
    choose: (boat_id) => {
      // Choosing no boat sends nothing, so the clip keeps the one it has.
      if (boat_id) void edits.change(clip, { boat_id }, t('Boat changed — placing the clip again'));
    },
  });
}

interface Asking {
  offer: string;
  question: string;
  yes: string;
  act(): void;
}

/** A button, or the question that it has led to. */
function asking(clip: Clip, desk: Desk, what: Question): HTMLElement {
  const { questions } = desk;
  const { offer, question, yes, act } = askingFor(clip, desk)[what]();
  // The clip's id counts too: the same question open for another clip leaves this one with its
  // plain button.
  if (!questions.isOpen(what, clip.id)) {
    return button(offer, () => {
      questions.ask(what, clip.id);
      desk.changed();
    });
  }
  const confirm = () => {
    // Closed before the edit starts, so that a redraw during the edit shows the plain button and
    // not the question again.
    questions.close(what);
    act();
  };
  const keep = () => {
    questions.close(what);
    desk.changed();
  };
  return make(
    'div',
    { className: 'question' },
    line(question),
    actions(button(yes, confirm, 'danger'), button(t('Keep'), keep)),
  );
}

function askingFor(clip: Clip, { edits, clips }: Desk): Record<Question, () => Asking> {
  // Functions, so that only the texts of the question at hand are put together.
  return {
    hide: () => ({
      offer: t('Hide video'),
      question: t('Hide this video from everyone? You can show it again from this list.'),
      yes: t('Yes, hide it'),
      act: () => void edits.hide(clip),
    }),
    silence: () => ({
      offer: t('Remove sound'),
      question: t('Remove the sound of this video for good? This cannot be undone.'),
      yes: t('Yes, remove it'),
      act: () => void edits.removeSound(clip),
    }),
    delete: () => ({
      offer: t('Delete'),
      question: deleteQuestion(clip, clips.retentionDays),
      yes: t('Yes, delete it'),
      act: () => void edits.delete(clip),
    }),
  };
}

export function deleteQuestion({ status }: Clip, days: number): string {
  // Comes first because a failed clip is told it cannot be restored, whatever the number of days.
  if (status === 'failed') return t('Delete this video? It cannot be restored.');
  if (days === 0) return t('Delete this video? An admin can restore it.');
  return t('Delete this video? It is kept for {n} days and an admin can restore it.', { n: days });
}
