import { byId } from '#base/elements';

/** The one button that a toast may carry. */
export interface ToastAction {
  label: string;
  run(): void;
}

const FADE_MS = 400;
let timer: ReturnType<typeof setTimeout> | undefined;
let latest = 0;

/** A short message under the top bar; a newer one takes its place at once. The returned function removes it. */
export function toast(message: string, ms = 2500, action?: ToastAction): () => void {
  const own = ++latest;
  const box = byId('toast');
  box.textContent = message;
  if (action) box.append(actionButton(action));
  box.hidden = false;
  box.classList.remove('gone');
  clearTimeout(timer);
  timer = setTimeout(fadeOut, ms);
  return () => {
    if (own === latest) fadeOut();
  };
}

function actionButton({ label, run }: ToastAction): HTMLElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.textContent = label;
  button.addEventListener(
    'click',
    () => {
      button.disabled = true;
      fadeOut();
      run();
    },
    { once: true },
  );
  return button;
}

function fadeOut(): void {
  const box = byId('toast');
  box.classList.add('gone');
  clearTimeout(timer);
  timer = setTimeout(() => {
    box.hidden = true;
  }, FADE_MS);
}
