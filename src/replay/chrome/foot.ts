/*
 * Keeps the links out of the replay and the contact line up to date. `makeFoot` first removes what
 * the view mode does not want, then writes the texts. Later the texts follow the language and the
 * live state, while `tick` renews the addresses from the clock.
 */
import { byId, setPictured } from '#base/elements';
import { t } from '#texts/lang';
import type { Component } from '../component';
import { coachToolsUrl, debriefUrl, gameUrl, tvUrl } from '../links';
import { contactLine } from '../opening/viewmode';
import type { ReplayPage } from '../page';

/** Links out of the replay, and who shared it. */
export function makeFoot(page: ReplayPage): Component {
  byId('coach').hidden = false;
  byId('bigscreen').hidden = page.url.app;
  // These elements are gone for good, so the functions that write links look them up each time and
  // pass over a missing one.
  for (const id of page.viewMode.hide) document.getElementById(id)?.remove();
  const relang = () => {
    const bigScreen = document.getElementById('bigscreen');
    if (bigScreen) setPictured(bigScreen, `${t('📺 Big screen')} ↗`);
    writeCoachLink(page);
    writeContact(page);
  };
  relang();
  return { relang, liveChanged: () => writeCoachLink(page), tick: () => writeLinks(page) };
}

/** The links follow the moment on show. */
function writeLinks({ url, clock, my, live }: ReplayPage): void {
  const { session } = url;
  const coachTools = coachToolsUrl(session, clock.t, my.id);
  // The keys are element ids. `coach` changes its target with `live.onWater`, while `full3d` leads
  // to the coach tools either way.
  const addresses = {
    coach: live.onWater ? coachTools : debriefUrl(session),
    bigscreen: tvUrl(session, clock.t, live.onWater),
    sailit: gameUrl(session, clock.t, url.app),
    full3d: `${coachTools}&view=3d`,
  };
  for (const [id, address] of Object.entries(addresses)) {
    document.getElementById(id)?.setAttribute('href', address);
  }
}

/** The coach's link offers live tools while the session is on the water, and the debrief afterwards. */
function writeCoachLink({ live }: ReplayPage): void {
  const link = document.getElementById('coach');
  if (!link) return;
  link.classList.toggle('live', live.onWater);
  setPictured(link, live.onWater ? t('● Live now — Coach tools ↗') : t('📊 Debrief ↗'));
}

/**
 * Without a shared address, or when `contactLine` gives nothing, the line is hidden and its old
 * content stays.
 */
function writeContact({ url }: ReplayPage): void {
  const line = byId('sharecontact');
  const contact = url.share ? contactLine(url.contact) : null;
  line.hidden = !contact;
  if (!contact) return;
  // Replaces an earlier text and link, so that writing again in another language does not double
  // them.
  line.replaceChildren(contact.text);
  if (contact.email) {
    const link = document.createElement('a');
    link.href = `mailto:${contact.email}`;
    link.textContent = contact.email;
    line.append(' · ', link);
  }
}
