import { takeEscape } from './escape';

/** Shows a dialog over the page, which neither the keyboard nor a screen reader leaves meanwhile. `dismiss` is told of
 *  the ways out that every dialog has; the returned function closes it and gives the focus back. */
export function showModal(dialog: HTMLDialogElement, dismiss: () => void): () => void {
  const giveBackEscape = takeEscape(dismiss);
  // A phone's gesture for "back".
  dialog.oncancel = dismiss;
  dialog.showModal();
  return () => {
    giveBackEscape();
    dialog.close();
  };
}
