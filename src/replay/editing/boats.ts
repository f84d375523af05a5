import type { Say } from '#account/change';
import {
  applyType,
  isStation,
  restoreType,
  roleOf,
  TYPE_CHOICES,
  type TypePatch,
  typePatch,
} from '#session/roster/boattypes';
import type { RosterEntry } from '#session/types';
import { t } from '#texts/lang';
import { confirmBox } from '../chrome/popups';
import { toast } from '../chrome/toast';
import { refreshRoster } from '../live/roster';
import type { ReplayPage } from '../page';
import { type Held, mayNot, type Sent } from './send';
import { sendBoat } from './sendboat';
import type { Turns } from './turns';
import { sayUnseen } from './unseen';

const SAVED_MS = 2500;
const SHOWN_MS = 3000;
const NAME_FAILED_MS = 4000;
const FAILED_MS = 4500;
/** Time to read that the boat is hidden. */
const RELOAD_AFTER_MS = 700;

/** What editors say about single boats. Names and types show at once, and go back when they could not be saved. */
export class BoatEdits {
  constructor(
    private readonly page: ReplayPage,
    private readonly turns: Turns,
  ) {}

  rename(id: string, name: string): Promise<boolean> {
    return this.turns.take(id, async (say) => {
      const before = this.showName(id, name);
      if (before === null) return false;
      const wanted = name.trim();
      const isHeld = ({ display_name }: Held) => (wanted ? display_name === wanted : display_name !== before);
      const sent = await sendBoat(this.page, id, { display_name: name }, isHeld, say);
      if (!sent.ok) {
        this.showName(id, before);
        toast(
          mayNot(sent) ? t('Name not saved — you may not edit this session') : t('Name not saved'),
          NAME_FAILED_MS,
        );
        return false;
      }
      // Only the service knows what a boat was called before anybody renamed it.
      const own = wanted ? null : sent.held?.display_name;
      if (typeof own === 'string') this.showName(id, own);
      toast(
        name ? t('Renamed {id} → {name} (this session)', { id, name }) : t('Name reset for {id}', { id }),
        SAVED_MS,
      );
      return true;
    });
  }

  saveType(id: string, key: string): Promise<boolean> {
    return this.turns.take(id, async (say) => {
      const info = this.page.fleet.get(id)?.info;
      const patch = info && typePatch(info, key);
      if (!patch) return true;
      const before = this.changeType(info, () => applyType(info, patch));
      const sent = await this.writeType(id, key, patch, say);
      if (!sent.ok) {
        this.changeType(info, () => restoreType(info, before));
        toast(typeFailure(sent), FAILED_MS);
        return false;
      }
      const type = TYPE_CHOICES.find((choice) => choice.key === key)!.label;
      toast(t('{name} is now: {type} (this session)', { name: info.name, type }), SAVED_MS);
      return true;
    });
  }

  async hide(id: string): Promise<void> {
    const name = this.page.fleet.get(id)?.info.name ?? id;
    const isSure = await confirmBox({
      title: t('Hide {name} for everyone?', { name }),
      body: [
        t(
          'It leaves the map, the replay and the report; nothing is deleted. Show it again from the boat list.',
        ),
      ],
      ok: t('Hide'),
    });
    if (!isSure || !(await this.writeHidden(id, true))) return;
    toast(t('{name} is hidden', { name }), SHOWN_MS);
    await new Promise((resolve) => setTimeout(resolve, RELOAD_AFTER_MS));
    // What else is being saved must not go down with the page.
    await this.turns.allEnded();
    location.reload();
  }

  async show(id: string): Promise<void> {
    if (!(await this.writeHidden(id, false))) throw new Error(`The boat ${id} stays hidden.`);
    toast(t('The boat shows again'), SHOWN_MS);
    await refreshRoster(this.page, true);
    if (!this.page.fleet.get(id)) sayUnseen();
  }

  private async writeHidden(id: string, hidden: boolean): Promise<boolean> {
    const sent = await this.turns.take(id, (say) =>
      sendBoat(this.page, id, { hidden }, (row) => !!row.hidden === hidden, say),
    );
    if (!sent.ok) {
      toast(mayNot(sent) ? t('Not saved — you may not edit this session') : t('Not saved'), FAILED_MS);
    }
    return sent.ok;
  }

  /** Only what changes is sent. Where another editor has changed the rest meanwhile, that is sent after it. */
  private async writeType(id: string, key: string, patch: TypePatch, say: Say): Promise<Sent> {
    const missing = (row: Held) => ('role' in row ? typePatch(typeIn(row), key) : null);
    const sent = await sendBoat(this.page, id, patch, (row) => !missing(row), say);
    const rest = sent.ok && sent.held && missing(sent.held);
    return rest ? sendBoat(this.page, id, rest, (row) => !missing(row), say) : sent;
  }

  /** Answers the boat's session name until now; null when there is no such boat. */
  private showName(id: string, name: string): string | null {
    const before = this.page.fleet.rename(id, name);
    if (before !== null) this.page.components.tell('namesChanged');
    this.page.addressAt = 0;
    return before;
  }

  /** A boat that becomes a station leaves the picture, as stations do, and one that was one comes back. */
  private changeType<Result>(info: RosterEntry, change: () => Result): Result {
    const { fleet, hidden, components, my } = this.page;
    const wasStation = isStation(info);
    const result = change();
    if (!isStation(info)) {
      if (wasStation) hidden.byViewer.delete(info.id);
    } else if (info.id !== my.id) hidden.byViewer.add(info.id);
    // Its model may take a while, or never come.
    void fleet.retype(info.id);
    hidden.apply();
    components.tell('namesChanged');
    return result;
  }
}

function typeIn(row: Held): Pick<RosterEntry, 'role' | 'boatType'> {
  return { role: roleOf(row.role), boatType: typeof row.boat_type === 'string' ? row.boat_type : null };
}

function typeFailure(sent: Sent): string {
  if (!mayNot(sent)) return t('Boat type not saved');
  return t('Boat type not saved — {why}', { why: sent.detail || t('you may not edit this session') });
}
