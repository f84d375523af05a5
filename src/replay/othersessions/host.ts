import { deletedText } from '#account/sessions/editor/actions';
import type { EditorHost } from '#account/sessions/editor/host';
import { pagePath } from '#base/pagepath';
import { confirmBox } from '../chrome/popups';
import { toast } from '../chrome/toast';
import { refreshRoster } from '../live/roster';
import { leaveNote } from '../opening/leftnote';
import type { ReplayPage } from '../page';

/** A phone that has sent nothing for longer does not send now, ms. */
const SENDING_MS = 60_000;
/** What the address keeps when the session on show is gone. */
const KEPT = ['api', 'buildings', 'home', 'lang'];

/** What the replay does for an editor of sessions. */
export function editorHost(page: ReplayPage): EditorHost {
  const { url, meta, roster, tracks, live } = page;
  return {
    shown: () => ({
      id: url.session,
      name: meta.name,
      start: meta.start,
      end: tracks.edge,
      live: live.mode !== 'off',
      boats: roster.length,
    }),
    mayEdit: () => page.editing?.rights ?? false,
    toast,
    confirm: confirmBox,
    sendingNow() {
      if (live.mode === 'off') return null;
      const isSending = ({ id }: { id: string }) =>
        (tracks.coarse.get(id)?.at(-1)?.t ?? Number.NEGATIVE_INFINITY) >= tracks.edge - SENDING_MS;
      return roster.filter(isSending).length;
    },
    merged: () => void refreshRoster(page, true),
    stopped() {
      // Whoever stopped it need not be told that it ended.
      live.endSaid = true;
      live.feed.end('stopped');
      live.feed.stop();
    },
    deleted(session, byAdmin) {
      leaveNote(deletedText(session, byAdmin));
      const asked = new URLSearchParams(location.search);
      const kept = new URLSearchParams([...asked].filter(([key]) => KEPT.includes(key))).toString();
      location.assign(pagePath() + (kept && `?${kept}`));
    },
  };
}
