import { funName } from '#texts/funnames';
import { awaitDictionary, lang, onLang } from '#texts/lang';
import { writeLabels } from './chrome/labels';
import { writeStatus } from './chrome/status';
import { writeHeading } from './chrome/topbar';
import type { ReplayPage } from './page';

/** Called when the page's language or its time display changes: what was written in the old one is written again. */
export function onTexts(write: () => void): void {
  onLang(write);
  window.addEventListener('tf-change', write);
}

/** The texts that the page has with or without a session, now and in every language chosen later. */
export function writePageTexts(): void {
  const write = () => {
    writeLabels();
    writeHeading();
    writeStatus();
  };
  write();
  onTexts(write);
  void awaitDictionary();
}

/** The replay's own texts follow the page's language. */
export function followLanguage(page: ReplayPage): void {
  onLang(() => renameMadeUp(page));
  onTexts(() => page.components.tell('relang'));
}

/** Made-up names are a language's own. */
function renameMadeUp({ roster, fleet, components }: ReplayPage): void {
  let isRenamed = false;
  for (const { id, name, fun } of roster) {
    const next = fun && funName(fun.i, fun.n, lang());
    if (next && next !== name) isRenamed = fleet.rename(id, next) !== null || isRenamed;
  }
  if (isRenamed) components.tell('namesChanged');
}
