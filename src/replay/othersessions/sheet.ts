import { SessionList, type SessionListOptions } from '#account/sessions/list';
import { t } from '#texts/lang';
import { Panel } from '../chrome/panel';

/** The list of sessions in a sheet of its own, on pages with and without a session. */
export class SessionsSheet {
  readonly panel: Panel;
  readonly list: SessionList;

  constructor(button: HTMLElement, options: SessionListOptions, onClose?: () => void) {
    this.panel = new Panel({
      id: 'sesssheet',
      title: () => t('Sessions'),
      button,
      onOpen: () => this.list.open(),
      onClose: () => {
        this.list.close();
        onClose?.();
      },
    });
    this.list = new SessionList(this.panel.body, options);
  }

  relang(): void {
    this.panel.relang();
    this.list.relang();
  }
}
