/*
 * Opens a session, builds its world, gathers both with the free room in one page object, then
 * wires the components to it and starts drawing. A failure before the loop runs rejects `boot` and
 * ends in `sayWhy`: an `EarlyEnd` brings its own line, heading and perhaps an offer, while other
 * errors are logged and shown by their message.
 */
import { byId } from '#base/elements';
import type { FreeRoom } from '#base/freeroom';
import { tryAgain } from '#base/tryagain';
import { t } from '#texts/lang';
import { openRoom } from './camera/freeroom';
import { status } from './chrome/status';
import { showHeading } from './chrome/topbar';
import { publishHub } from './hub';
import { followLanguage, writePageTexts } from './language';
import { startLoop } from './loop';
import { openSession } from './opening';
import { EarlyEnd, type Offer } from './opening/earlyend';
import { newPage } from './page';
import { makeComponents, makeLaterComponents } from './table';
import { buildWorld } from './world';

/** The replay, from its address to the first frame. */
async function boot(room: FreeRoom): Promise<void> {
  // Throws before any world is built, so an early end leaves no half-made page behind.
  const opened = await openSession();
  const world = await buildWorld(opened);
  const page = newPage(opened, world, room);
  makeComponents(page);
  publishHub(page);
  followLanguage(page);
  // The later components wait until the loop reports its first picture.
  startLoop(page, () => void makeLaterComponents(page));
}

/** Each needs a script that most visits do without. */
const OFFERS: Readonly<Record<Offer, () => Promise<void>>> = {
  sessions: () => import('./opening/picksession').then((m) => m.offerSessions()),
  members: () => import('./opening/memberspage').then((m) => m.offerToStrangers()),
};

/** Tells the viewer in one line why there is no replay. */
function sayWhy(error: unknown): void {
  if (error instanceof EarlyEnd) {
    byId('clock').hidden = true;
    showHeading(error.heading);
    status(error.line);
    if (error.offer) tryAgain(OFFERS[error.offer]).catch(console.error);
    return;
  }
  console.error(error);
  // Anything can be thrown, so what is no `Error` is shown as a string.
  const msg = error instanceof Error ? error.message : String(error);
  status(() => t('Something went wrong: {msg}', { msg }));
}

writePageTexts();
boot(openRoom()).catch(sayWhy);
