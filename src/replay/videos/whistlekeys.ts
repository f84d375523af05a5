/** W goes to the next whistle, with Shift to the one before. */
export function bindWhistleKeys(jump: (direction: 1 | -1) => void): void {
  window.addEventListener('keydown', (event) => {
    const { key, target, ctrlKey, metaKey, altKey, defaultPrevented } = event;
    if (key.toLowerCase() !== 'w' || ctrlKey || metaKey || altKey || defaultPrevented) return;
    if (target instanceof Element && target.closest('input:not([type="range"]), textarea, select, dialog')) {
      return;
    }
    event.preventDefault();
    jump(event.shiftKey ? -1 : 1);
  });
}
