import './list.css';

import { make } from '#base/elements';
import { readStored, writeStored } from '#base/storage';
import { AccountLine } from '../line';
import type { SignIn } from '../signin';
import { ListControls } from './controls';
import { drawList } from './drawlist';
import { SessionEditor } from './editor/editor';
import type { EditorHost } from './editor/host';
import { liveLine } from './editor/liveline';
import { SessionReader } from './reader';
import { cleanList } from './rows';

/** "0" also lists the sessions called “Sail with…”, which are phones' test runs. */
const HIDE_SAIL_KEY = 've3d.hideSailWith';

export interface SessionListOptions {
  signIn: SignIn;
  /** The session on show; empty for none. */
  session?: string;
  /** The viewer's boat, as it is called now. */
  boat?(): { id: string; name: string } | null;
  /** Without it nothing can be done to the sessions. */
  editor?: EditorHost;
}

/** The sessions that the viewer may open: found, opened and, by editors, merged, stopped, deleted. Its owner calls `open`
 *  and `close` with the sheet that it stands in. */
export class SessionList {
  readonly reader: SessionReader;
  readonly controls: ListControls;
  readonly editor: SessionEditor | null;
  readonly session: string;
  showEmpty = false;
  showHidden = false;
  hideSail = readStored(HIDE_SAIL_KEY) !== '0';

  private readonly live = make('div', { className: 'otherlive', hidden: true });
  private readonly account: AccountLine;
  private readonly output = make('div', { className: 'output', tabIndex: -1 });
  private publicCount: number | null = null;
  private isOpen = false;

  constructor(
    element: HTMLElement,
    private readonly options: SessionListOptions,
  ) {
    const { signIn, session = '', editor } = options;
    this.session = session;
    this.reader = new SessionReader(
      signIn,
      () => this.boat?.id ?? null,
      () => this.listChanged(),
    );
    this.reader.ofBoat = signIn.readOnly;
    const boatName = () => this.boat?.name ?? null;
    this.controls = new ListControls(this.reader, signIn, boatName);
    this.controls.element.hidden = signIn.readOnly;
    this.editor =
      editor && !signIn.readOnly
        ? new SessionEditor(signIn, editor, {
            groups: () => cleanList(this.reader.rows),
            read: () => this.read(),
            draw: () => this.draw(),
            markHidden: (id, hidden) => this.markHidden(id, hidden),
          })
        : null;

    const account = make('div');
    element.classList.add('sessions');
    element.append(this.live, account, this.controls.element, this.output);
    this.account = new AccountLine(account, signIn, session, boatName);
    signIn.onChange(() => this.otherViewer());
  }

  get boat(): { id: string; name: string } | null {
    return this.options.boat?.() ?? null;
  }

  open(): void {
    this.isOpen = true;
    this.account.open();
    this.read();
  }

  close(): void {
    this.isOpen = false;
    this.account.close();
  }

  /** Shows a stranger the way in. */
  unfoldSignIn(): void {
    this.account.unfold();
  }

  relang(): void {
    this.account.relang();
    this.editor?.line?.relang();
    this.draw();
  }

  /** Another boat is the viewer's, or it has another name. */
  boatChanged(): void {
    this.reader.boatRows = null;
    this.account.relang();
    if (this.reader.ofBoat) this.read();
    else this.draw();
  }

  /** The viewer may edit the session on show now, or no more. */
  rightsChanged(): void {
    if (this.isOpen) void this.editor?.readAround();
    this.draw();
  }

  /** From the newest on. Nothing is read for a closed list: opening it reads. */
  read(): void {
    if (!this.isOpen) return;
    void this.reader.read().then(() => this.editor?.readAround());
  }

  toggle(what: 'showEmpty' | 'showHidden' | 'hideSail'): void {
    this[what] = !this[what];
    if (what === 'hideSail') writeStored(HIDE_SAIL_KEY, this.hideSail ? '1' : '0');
    this.draw();
  }

  private listChanged(): void {
    const { publicCount } = this.reader;
    if (publicCount !== null && publicCount !== this.publicCount) this.account.setPublicCount(publicCount);
    this.publicCount = publicCount;
    this.draw();
  }

  private otherViewer(): void {
    this.reader.forget();
    if (this.editor) this.editor.line = null;
    this.read();
  }

  private markHidden(id: string, hidden: boolean): void {
    this.reader.rows = this.reader.rows.map((row) => (row.id === id ? { ...row, hidden } : row));
    this.draw();
  }

  private draw(): void {
    if (!this.isOpen) return;
    this.controls.render();
    const live = this.editor ? liveLine(this.editor) : [];
    redraw(this.live, live);
    this.live.hidden = !live.length;
    redraw(this.output, drawList(this));
  }
}

/** Replaces all content. If the focus was in it, the new control with the same `data-key` gets it. */
function redraw(part: HTMLElement, content: Node[]): void {
  const focused = document.activeElement as HTMLElement;
  const hadFocus = part.contains(focused);
  const key = hadFocus && focused.closest<HTMLElement>('[data-key]')?.dataset.key;
  part.replaceChildren(...content);
  if (!hadFocus) return;
  const again = part.contains(focused)
    ? focused
    : [...part.querySelectorAll<HTMLElement>('[data-key]')].find((one) => one.dataset.key === key);
  (again ?? part).focus({ preventScroll: true });
}
