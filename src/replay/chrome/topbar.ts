import { byId, setText } from '#base/elements';
import { t } from '#texts/lang';
import type { Component } from '../component';
import { shareLine } from '../opening/viewmode';
import type { ReplayPage } from '../page';

type Text = () => string;

let heading: { name: Text; sub: Text } = { name: () => t('3D replay'), sub: () => t('loading…') };

/** What the top bar says; functions, so that the texts follow the page's language. */
export function showHeading(next: { name: Text; sub: Text }): void {
  heading = next;
  writeHeading();
}

export function writeHeading(): void {
  setText(byId('t-name'), heading.name());
  setText(byId('t-sub'), heading.sub());
}

/** The viewer's boat and the session it sailed in. */
export function makeTopBar(page: ReplayPage): Component {
  showHeading({ name: () => page.my.name, sub: () => sessionLine(page) });
  return { myBoatChanged: writeHeading, namesChanged: writeHeading };
}

function sessionLine({ url, meta }: ReplayPage): string {
  const day = globalThis.TF?.date(meta.start, { weekday: 'short', day: 'numeric', month: 'short' });
  return [shareLine(url), meta.name, day].filter(Boolean).join(' · ');
}
