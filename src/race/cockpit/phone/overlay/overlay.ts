import { make } from '#base/elements';
import { makeModal } from '#base/modal';
import { t } from '#texts/strings';
import type { PhoneHud } from '../../phone';
import { HintCard } from './card';
import { Device } from './device';
import { HINTS, hintsSeen, rememberHints, spotOf } from './hints';
import { type Area, cardWidth, dockLayout, hintLayout, isUpright, pickLayout, SCREEN } from './layout';
import './overlay.css';

/** What a press on the phone must not do: steer the boat beneath. */
const PRESSES = ['pointerdown', 'pointerup', 'pointermove', 'click', 'wheel', 'touchstart'];
/** For a host that tells no size. */
const UNKNOWN_SIZE = { w: 360, h: 640 };
const UNKNOWN_CARD_H = 200;
/** Beside a docked phone, px: the buttons' size, how far over the phone they stand, and what is between them. */
const ROUND_BUTTON = 44;
const BUTTON_RISE = 46;
const BUTTON_GAP = 8;

/** The phone on board, large enough to be read and tapped. It is explained once on each device and stands beside the race
 *  from then on. */
export class PhoneOverlay {
  isOpen = false;
  /** Has the phone placed anew after it has opened or changed; a page with other panels has its free room do that. */
  onChange = () => this.place();
  /** Number of the hint shown, from 0; −1 for none. */
  hint = -1;
  private readonly safe = make('div', { className: 'ph-safe' });
  private readonly closer = make('button', { type: 'button', className: 'ph-btn ph-x', textContent: '✕' });
  private readonly helper = make('button', { type: 'button', className: 'ph-btn ph-q', textContent: '?' });
  private readonly device: Device;
  private readonly card = new HintCard(() => this.nextHint());
  private readonly root = make('div', { className: 'ph-ov', role: 'dialog', tabIndex: -1, hidden: true });
  private isPicking = false;
  /** Ends that the hints are all that can be reached. */
  private release = () => {};
  private frame = 0;
  private exitBefore: PhoneHud['onExit'] = null;

  constructor(
    private readonly host: HTMLElement,
    private readonly hud: PhoneHud,
    private readonly translate = t,
  ) {
    const { root, safe, closer, helper, card } = this;
    this.device = new Device(hud, () => this.pressed());
    closer.addEventListener('click', () => this.close());
    helper.addEventListener('click', () => this.showHint(0));
    const solid = [this.device.element, card.element, closer, helper];
    for (const element of solid) {
      for (const type of PRESSES) {
        element.addEventListener(type, (event) => event.stopPropagation(), { passive: true });
      }
    }
    const isPage = host === document.body || host === document.documentElement;
    root.classList.toggle('ph-fixed', isPage);
    root.append(safe, ...solid);
    host.append(root);
  }

  open(): void {
    if (this.isOpen) return;
    const { hud, root } = this;
    this.isOpen = true;
    root.hidden = false;
    this.exitBefore = hud.onExit;
    hud.onExit = () => this.close();
    window.addEventListener('keydown', this.onKey, { capture: true });
    this.relang();
    root.focus({ preventScroll: true });
    if (hintsSeen()) this.layout();
    else this.showHint(0);
    this.frame = requestAnimationFrame(this.tick);
  }

  close(): void {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.root.hidden = true;
    cancelAnimationFrame(this.frame);
    window.removeEventListener('keydown', this.onKey, { capture: true });
    this.hud.onExit = this.exitBefore;
    // Ends an open choice of numbers: the phone on the boat is too small to tap in.
    this.hud.edit = null;
    if (this.hint >= 0) this.endHints();
  }

  /** For a page that goes on without the phone. */
  dispose(): void {
    this.close();
    this.root.remove();
  }

  private readonly tick = (nowMs: number): void => {
    this.frame = requestAnimationFrame(this.tick);
    const { hud, device } = this;
    if (hud.due(nowMs)) hud.draw(null, nowMs);
    // The phone on the boat may have had it drawn.
    if (device.copy()) this.markSpot();
  };

  /** Taken before the game hears of the key, and pauses. */
  private readonly onKey = (event: KeyboardEvent): void => {
    // Under a sheet or dialog, the key is for that.
    if (event.key !== 'Escape' || this.root.inert) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (this.hint >= 0) this.endHints();
    else this.close();
  };

  private showHint(index: number): void {
    const { hud, card, root } = this;
    const wasHinting = this.hint >= 0;
    this.hint = index;
    if (index === 0) hud.showStack();
    card.show(index, this.translate);
    this.layout();
    if (!wasHinting) this.release = makeModal(root, root);
    card.focus();
  }

  private nextHint(): void {
    if (this.hint + 1 < HINTS.length) this.showHint(this.hint + 1);
    else this.endHints();
  }

  private endHints(): void {
    this.hint = -1;
    this.card.element.hidden = true;
    rememberHints();
    if (this.isOpen) this.layout();
    this.release();
  }

  /** The picker needs a larger phone than the numbers do. */
  private pressed(): void {
    if (this.isPicking !== (this.hud.edit !== null)) this.layout();
  }

  /** The phone has opened, or shows something else. */
  private layout(): void {
    const { root, hud, hint } = this;
    const isHinting = hint >= 0;
    this.isPicking = hud.edit !== null;
    this.closer.hidden = this.helper.hidden = this.isPicking && !isHinting;
    root.classList.toggle('ph-dock', !isHinting);
    root.ariaModal = String(isHinting);
    // `data-covers` keeps boat and words clear of the phone; during the hints nobody sails.
    for (const element of [this.device.element, this.closer, this.helper]) {
      element.toggleAttribute('data-covers', !isHinting);
    }
    this.onChange();
  }

  /** All that moves with the phone. */
  get elements(): readonly HTMLElement[] {
    return [this.root];
  }

  /** Puts the phone where the page has room for it now. */
  place(): void {
    if (!this.isOpen) return;
    const { hud } = this;
    const area = this.safeArea();
    const aspect = ((hud.canvas.width / hud.canvas.height) * SCREEN.h) / SCREEN.w;
    if (this.hint >= 0) this.layHint(area, aspect);
    else this.layDock(area, aspect);
    this.markSpot();
  }

  private layHint(area: Area, aspect: number): void {
    const { element } = this.card;
    element.style.width = `${cardWidth(area)}px`;
    const { phone, card } = hintLayout(area, aspect, element.offsetHeight || UNKNOWN_CARD_H);
    element.style.left = `${card.left}px`;
    element.style.top = `${card.top}px`;
    this.device.place(phone);
    for (const { style } of [this.closer, this.helper]) style.left = style.top = style.right = '';
  }

  private layDock(area: Area, aspect: number): void {
    const { device, closer, helper, hud } = this;
    const picker = hud.targets.find(({ id }) => id === 'card');
    if (this.isPicking && picker) {
      device.place(pickLayout(area, aspect, picker.h));
      return;
    }
    const free = { ...area, w: area.w - padWidth(area) };
    const phone = dockLayout(free, aspect, endAbove(area));
    device.place(phone);
    moveTo(closer, phone.left + phone.width - ROUND_BUTTON, phone.top - BUTTON_RISE);
    // On a low page, the phone is narrower than the two buttons.
    const besideCloser = phone.left + phone.width - 2 * ROUND_BUTTON - BUTTON_GAP;
    moveTo(helper, Math.min(phone.left, besideCloser), phone.top - BUTTON_RISE);
  }

  private markSpot(): void {
    const hint = HINTS[this.hint];
    this.device.mark(hint ? spotOf(hint, this.hud) : null);
  }

  private safeArea(): Area {
    const { safe, host } = this;
    return {
      x: safe.offsetLeft,
      y: safe.offsetTop,
      w: safe.offsetWidth || host.clientWidth || UNKNOWN_SIZE.w,
      h: safe.offsetHeight || host.clientHeight || UNKNOWN_SIZE.h,
    };
  }

  private relang(): void {
    const { translate, root, closer, helper } = this;
    root.ariaLabel = translate('ph_title');
    closer.ariaLabel = translate('ph_close');
    helper.ariaLabel = translate('ph_help');
    this.device.relang(translate);
  }
}

/** The lower edge of what the game has above the phone: the positions, and on an upright page its instruments. */
function endAbove(area: Area): number {
  const ends = ['pos', ...(isUpright(area) ? ['hud'] : [])].map((id) => {
    const box = document.getElementById(id)?.getBoundingClientRect();
    // The player may have moved the instruments.
    return box && box.right > area.w / 2 && box.top < area.h / 3 ? box.bottom : 0;
  });
  return Math.max(...ends);
}

/** What a sailor's sheet takes at the right edge of a wide page; on an upright one it is below the phone. */
function padWidth(area: Area): number {
  const pad = isUpright(area) ? null : document.getElementById('sheetPad');
  return pad?.offsetWidth ?? 0;
}

function moveTo({ style }: HTMLElement, left: number, top: number): void {
  style.left = `${left}px`;
  style.top = `${top}px`;
  style.right = 'auto';
}
