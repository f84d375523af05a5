import type { Component } from '../component';
import { debriefUrl } from '../links';
import type { ReplayPage } from '../page';
import { AccountSheet } from './sheet';

/** Who is signed in, and the way in. Inside the app and on a share link there is neither. */
export function makeAccount(page: ReplayPage): Component | undefined {
  if (!page.viewMode.account) return undefined;
  const { session } = page.url;
  const sheet = new AccountSheet(page.signIn, {
    session,
    debriefUrl: debriefUrl(session),
    onMySessions: () => {
      sheet.panel.close(true);
      page.components.tell('sessionsAsked');
    },
  });
  return { relang: () => sheet.relang() };
}
