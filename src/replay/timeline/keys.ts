interface Player {
  toggle(): void;
  jump(ms: number): void;
  cycleSpeed(direction: 1 | -1): void;
}

const JUMP_MS = 10_000;
const LONG_JUMP_MS = 60_000;

/** The whole page's keys for playback. Keys typed into a field stay there; the slider's own are taken over. */
export function bindKeys(player: Player, slider: HTMLElement): void {
  const isOurs = (event: KeyboardEvent) =>
    // With these held, a key is the browser's: Ctrl and + enlarges the page.
    !event.ctrlKey && !event.metaKey && !event.altKey && !isElsewhere(event.target, slider);

  window.addEventListener('keydown', (event) => {
    if (!isOurs(event)) return;
    const jump = event.shiftKey ? LONG_JUMP_MS : JUMP_MS;
    if (isPlayKey(event)) {
      event.preventDefault();
      if (!event.repeat) player.toggle();
    } else if (event.key === 'ArrowRight' || event.key === 'ArrowLeft') {
      event.preventDefault();
      player.jump(event.key === 'ArrowRight' ? jump : -jump);
    } else if (event.key === '+' || event.key === '=') {
      player.cycleSpeed(1);
    } else if (event.key === '-') {
      player.cycleSpeed(-1);
    }
  });
  // Some browsers press a focused button when the space bar comes up, whatever became of its going down.
  window.addEventListener('keyup', (event) => {
    if (isOurs(event) && isPlayKey(event)) event.preventDefault();
  });
}

function isPlayKey({ key }: KeyboardEvent): boolean {
  return key === ' ' || key === 'k' || key === 'K';
}

/** A field keeps its letters, and a sheet or a box that asks something its keys. The video player has the role of a
 *  dialog, too, but there the keys play the replay. */
function isElsewhere(target: EventTarget | null, slider: HTMLElement): boolean {
  return (
    target !== slider &&
    target instanceof Element &&
    !!target.closest('input, select, textarea, dialog, [role="dialog"]:not(#vpanel)')
  );
}
