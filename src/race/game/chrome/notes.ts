import { setText } from '#base/elements';

const SAY_MS = 2600;
const TOAST_MS = 1800;

/** Red for a rule or a warning, green for praise. */
export type Look = '' | 'rule' | 'good' | 'big' | 'big good';
export type Say = (text: string, look?: Look, ms?: number) => void;
export type Toast = (text: string, ms?: number) => void;

/** The big message in the middle of the picture. */
export function makeSay(element: HTMLElement): Say {
  const show = shower(element);
  return (text, look = '', ms = SAY_MS) => {
    if (element.className !== look) element.className = look;
    show(text, ms);
  };
}

/** The small line above the controls. */
export function makeToast(element: HTMLElement): Toast {
  const show = shower(element);
  return (text, ms = TOAST_MS) => show(text, ms);
}

/** Shows one text at a time: a new one takes the place of the last, and stays for its own full time. */
function shower(element: HTMLElement): (text: string, ms: number) => void {
  let hiding: ReturnType<typeof setTimeout> | undefined;
  return (text, ms) => {
    clearTimeout(hiding);
    setText(element, text);
    element.hidden = false;
    hiding = setTimeout(() => {
      element.hidden = true;
    }, ms);
  };
}
