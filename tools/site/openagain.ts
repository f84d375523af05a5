import type { Plugin } from 'vite';

/** Runs in the page before all else, as it stands here: what a page consists of may not come on a bad line, and then
 *  nothing on it could do anything about that. It is opened again as soon as the network brings it. */
function openAgain(): void {
  const pauseMs = 2000;
  // A page from before an update asks for files that are gone; a new one may lack them, too.
  const goneMs = 30_000;
  let isWaiting = false;
  let missing = '';
  const statusOf = async (address: string) => (await fetch(address, { cache: 'no-store' })).status;
  const tryNow = async () => {
    try {
      const status = await statusOf(missing);
      if (status >= 400 && status < 500) await new Promise((waited) => setTimeout(waited, goneMs));
      if (status < 500 && (await statusOf(location.href)) < 400) return location.reload();
    } catch {
      // The network is still down.
    }
    tryLater();
  };
  const tryLater = () => void setTimeout(tryNow, pauseMs);
  const failed = ({ target }: Event) => {
    const { type, src = '', rel, href } = target as HTMLScriptElement & HTMLLinkElement;
    const isNeeded = type === 'module' || rel === 'stylesheet' || /\/(i18n|tf)\.js/.test(src);
    if (!isNeeded || isWaiting) return;
    isWaiting = true;
    missing = src || href;
    // Shows only the line that says "Loading…": without the style sheet the rest of the page is a jumble.
    document.head.insertAdjacentHTML(
      'beforeend',
      '<style>body{font:18px sans-serif;text-align:center}body>:not(#status):not(#message){display:none}</style>',
    );
    tryLater();
  };
  // Errors of elements do not rise to the window, but it sees them on their way down.
  addEventListener('error', failed, true);
  // What is loaded later is looked after by whoever loads it.
  addEventListener('load', () => removeEventListener('error', failed, true));
}

/** The app's card says by its title that it failed, and lets no script stand in the page. */
const CARD = '/robotbuoy/';

export const opensAgain: Plugin = {
  name: 'opens-again',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler: (html, { path }) =>
      path.includes(CARD)
        ? html
        : html.replace('</title>', `</title>\n    <script>(${openAgain})()</script>`),
  },
};
