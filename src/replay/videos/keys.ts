import type { Player } from '#video/player/player';

/** W goes to the next whistle, with Shift to the one before; I shows the boat's numbers beside a clip, or hides them. */
export function bindVideoKeys(player: Pick<Player, 'jumpWhistle' | 'toggleStats'>): void {
  window.addEventListener('keydown', (event) => {
    const { key, target, shiftKey, ctrlKey, metaKey, altKey, defaultPrevented } = event;
    if (ctrlKey || metaKey || altKey || defaultPrevented) return;
    if (target instanceof Element && target.closest('input:not([type="range"]), textarea, select, dialog')) {
      return;
    }
    if (key === 'w' || key === 'W') player.jumpWhistle(shiftKey ? -1 : 1);
    else if ((key !== 'i' && key !== 'I') || !player.toggleStats()) return;
    event.preventDefault();
  });
}
