import { readWhole } from './readwhole';

/** The files that are loading or have loaded, by their address. */
const files = new Map<string, Promise<void>>();
const styles = new Map<string, HTMLLinkElement>();

/** The build puts this around each `import()`, with all files that it needs. Browsers of the last years remember a
 *  script that failed to load for as long as the page lives, whatever comes later: so a script is only asked for once
 *  all its files lie in the browser's cache. A failed `import()` can then simply be done again. */
export async function importWhole<Module>(
  start: () => Promise<Module>,
  needed: readonly string[] = [],
  importer = '',
): Promise<Module> {
  await Promise.all(needed.map((file) => once(new URL(file, importer).href)));
  return start();
}

function once(address: string): Promise<void> {
  const known = files.get(address);
  if (known) return known;
  const coming = load(address);
  files.set(address, coming);
  coming.catch(() => files.delete(address));
  return coming;
}

async function load(address: string): Promise<void> {
  if ([...document.querySelectorAll('link')].some(({ href }) => href === address)) return;
  const link = address.endsWith('.css') ? placeOf(address) : null;
  await readWhole(address, { credentials: 'same-origin' });
  if (link) await fill(link, address);
}

/** Later styles overrule earlier ones. So a file's link gets its place in the page when the file is asked for,
 *  whichever arrives first. */
function placeOf(address: string): HTMLLinkElement {
  let link = styles.get(address);
  if (!link) {
    link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '' });
    styles.set(address, link);
    document.head.append(link);
  }
  return link;
}

function fill(link: HTMLLinkElement, href: string): Promise<void> {
  return new Promise((resolve, reject) => {
    link.onload = () => resolve();
    link.onerror = () => {
      link.removeAttribute('href');
      reject(new Error(`No styles from ${href}`));
    };
    link.href = href;
  });
}
