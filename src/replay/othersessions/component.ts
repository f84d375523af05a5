import './button.css';

import { rememberSession } from '#account/sessions/recent';
import { byId, make, pictured } from '#base/elements';
import { t } from '#texts/lang';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { editorHost } from './host';
import { SessionsSheet } from './sheet';

declare module '../page' {
  interface ReplayPage {
    /** Asks whether to end the live session, and ends it; there with the list of sessions. */
    stopSession?(): void;
  }
}

/** Other sessions to watch. A share link shows its own alone. */
export function makeSessions(page: ReplayPage): Component | undefined {
  const { url, meta, viewMode, signIn } = page;
  if (viewMode.remember) rememberSession(meta, url.session);
  if (viewMode.share) return undefined;

  const button = make('button', { id: 'sess-btn', type: 'button' });
  const writeButton = () => {
    button.replaceChildren(...pictured(t('🗂 Sessions')));
    button.title = t('Open another session');
  };
  writeButton();
  page.boatSheet?.panel.head.querySelector('[data-close]')?.before(button);

  const options = {
    signIn,
    session: url.session,
    boat: () => page.my,
    editor: editorHost(page),
  };
  const sheet = new SessionsSheet(button, options, () => {
    // The button has gone with the list of boats, and the focus would go with it.
    const focused = document.activeElement;
    if (focused === document.body || sheet.panel.element.contains(focused)) byId('title').focus();
  });
  const { editor } = sheet.list;
  if (editor) page.stopSession = () => void editor.stop(options.editor.shown());

  const boatChanged = () => sheet.list.boatChanged();
  return {
    relang() {
      writeButton();
      sheet.relang();
    },
    myBoatChanged: boatChanged,
    namesChanged: boatChanged,
    rightsChanged: () => sheet.list.rightsChanged(),
    sessionsAsked() {
      sheet.panel.open();
      if (signIn.user === null && !signIn.readOnly) sheet.list.unfoldSignIn();
    },
  };
}
