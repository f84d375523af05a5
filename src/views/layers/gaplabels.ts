/*
 * Keeps one span per boat id and hangs it in that boat's label. Each `show` first drops the spans
 * of boats that no longer take part, then writes the others. The words last written stay on the
 * boat as `gapText`, so unchanged words leave the text alone.
 */
import { t as text } from '#texts/lang';
import type { Fleet } from '#world/fleet/boats';
import type { Gap } from './layermath';

/** How my boat lies to the leader, inside their name labels. */
export class GapLabels {
  private readonly elements = new Map<string, HTMLElement>();

  constructor(private readonly fleet: Pick<Fleet, 'get'>) {}

  show(gap: Gap | null, myId: string | null): void {
    for (const id of this.elements.keys()) if (id !== gap?.leader && (!gap || id !== myId)) this.remove(id);
    if (!gap || myId === null) return;
    const { leader, lead, gap: behind } = gap;
    // `lead` is above 0 only when my boat leads.
    this.write(leader, lead > 0 ? text('leader +{n} m', { n: Math.round(lead) }) : text('leader'));
    if (leader !== myId) this.write(myId, text('{n} m behind', { n: Math.round(behind) }));
  }

  private write(id: string, words: string): void {
    const b = this.fleet.get(id);
    if (!b) return;
    let element = this.elements.get(id);
    if (!element) {
      element = document.createElement('span');
      element.className = 'gp';
      this.elements.set(id, element);
    }
    // A boat that changes its class is built anew, its label too.
    if (element.parentElement !== b.label) b.label.append(element);
    if (b.gapText === words) return;
    b.gapText = words;
    element.textContent = words;
  }

  /**
   * Clearing `gapText` lets a later `write` fill its new span even when the words are the same.
   */
  private remove(id: string): void {
    this.elements.get(id)?.remove();
    this.elements.delete(id);
    const b = this.fleet.get(id);
    if (b) b.gapText = '';
  }
}
