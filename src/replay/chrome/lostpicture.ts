import { byId } from '#base/elements';
import { t } from '#texts/lang';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { status } from './status';

/** Says why there is nothing but names: phones take the 3D picture away when they need its memory, and give it back. */
export function makeLostPicture({ view, stats }: ReplayPage): Component {
  const gl = view.renderer.getContext();
  const labels = byId('labels');
  let isLost = false;
  return {
    over() {
      // Before the first picture the status line belongs to loading.
      if (!stats.frames || gl.isContextLost() === isLost) return;
      isLost = !isLost;
      // Not by `hidden`, which the change between map and 3D view sets.
      labels.style.display = isLost ? 'none' : '';
      if (!isLost) return status('');
      status(() =>
        t(
          'Your device has taken the 3D picture away for a moment. If it does not come back, load the page again.',
        ),
      );
    },
  };
}
