import { ask } from '#account/service';
import { tryAgain } from '#base/tryagain';
import { mayEdit } from '#session/roster';
import type { ReplayPage } from '../page';

/** Whether the viewer may edit the session: asked at the start, and whenever somebody signs in or out. */
export class Rights {
  may = false;
  private latest = 0;

  constructor(private readonly page: ReplayPage) {
    page.signIn.onChange(() => void this.check(true));
    void this.check(false);
  }

  private async check(isOtherViewer: boolean): Promise<void> {
    const { signIn, url, components } = this.page;
    const check = ++this.latest;
    const user = await signIn.whoami();
    const token = signIn.token();
    const path = `/v1/sessions/${encodeURIComponent(url.session)}/access`;
    const access =
      user && token
        ? await tryAgain(() => ask<{ can_edit?: unknown }>(path, { token })).catch(() => null)
        : null;
    // The answers of overlapping checks may come in any order.
    if (check !== this.latest) return;
    const may = mayEdit(user, access);
    if (may === this.may && !isOtherViewer) return;
    this.may = may;
    components.tell('rightsChanged');
  }
}
