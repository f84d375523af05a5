/*
 * Switches the page between the map and the 3D view. `setMode` passes the new mode to the cameras,
 * the view, the map and the name labels, then tells the components, whose `modeChanged` redraws
 * the buttons here.
 */
import { byId } from '#base/elements';
import { t } from '#texts/lang';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

/** On the water, or from straight above. */
export function setMode(page: ReplayPage, mode: string): void {
  const isMap = mode === '2d';
  // Anything but '2d' counts as 3D, so an odd value from the address still gives a valid mode.
  page.mode = isMap ? '2d' : '3d';
  page.cameras.setEnabled(!isMap);
  page.view.setMapMode(isMap);
  page.map2d.setActive(isMap);
  byId('labels').hidden = isMap;
  page.wake();
  // Comes last: whoever hears it finds `page.mode` and the views already switched.
  page.components.tell('modeChanged');
}

/** The top bar's two buttons. */
export function makeModeSwitch(page: ReplayPage): Component {
  const bar = byId('mode');
  const buttons = [...bar.querySelectorAll<HTMLElement>('[data-mode]')];
  bar.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLElement>('[data-mode]');
    if (button) setMode(page, button.dataset.mode!);
  });
  const show = () => {
    for (const button of buttons) {
      const isOn = button.dataset.mode === page.mode;
      button.classList.toggle('on', isOn);
      button.ariaPressed = String(isOn);
    }
    const picture = page.view.renderer.domElement;
    picture.ariaLabel = page.mode === '2d' ? t('Map of the replay') : t('3D replay');
  };
  bar.hidden = false;
  setMode(page, page.url.view);
  // The component is only returned below, so the message sent by the call above cannot have
  // reached it.
  show();
  return { relang: show, modeChanged: show };
}
