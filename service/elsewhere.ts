import type { IncomingMessage, ServerResponse } from 'node:http';
import { escapeHtml } from '#base/html';

/** Pages that the replay links to and that only the real service has. */
const PAGES: Record<string, string> = {
  '/debrief': 'The debrief is',
  '/v1/': 'The coach tools are',
  '/videos/': 'The club’s videos are',
  '/sailors': 'The club’s sailors are',
};

/** What the replay's links say of the moment they were followed from. */
const MOMENT_KEYS = ['session', 'at', 't', 'boat'];

/** Stands in for the script that keeps a viewer's time zone and clock in the account: here they stay in the browser. */
const TIME_SYNC = `window.TFSync = { signedIn: () => false };
window.dispatchEvent(new Event('tfsync-state'));
`;

/** Stands in for what the pages expect of the rest of the site; answers whether it did. */
export function answerElsewhere(req: IncomingMessage, res: ServerResponse): boolean {
  const [path = '', query] = (req.url ?? '').split(/\?(.*)/s);
  if (req.method !== 'GET') return false;
  if (path === '/tfsync.js') answer(res, 'text/javascript', TIME_SYNC);
  else if (Object.hasOwn(PAGES, path)) {
    const moment = [...new URLSearchParams(query)].filter(([key]) => MOMENT_KEYS.includes(key));
    const replay = `/3dnew/?${new URLSearchParams(moment)}`;
    answer(res, 'text/html', pageOf(`${PAGES[path]} not part of this local site.`, replay));
  } else return false;
  return true;
}

function answer(res: ServerResponse, type: string, text: string): void {
  res.writeHead(200, { 'Content-Type': `${type}; charset=utf-8`, 'Cache-Control': 'no-cache' }).end(text);
}

function pageOf(sentence: string, replay: string): string {
  return `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <link rel="icon" href="data:," />
  <title>Ventrello</title>
  <style>
    body { min-height: 100vh; margin: 0; display: grid; place-content: center; justify-items: center;
      background: #0c2c3a; color: #f1f8f9; font: 18px/1.5 system-ui, sans-serif; text-align: center; }
    a { padding: 10px 18px; border-radius: 12px; background: #ffb454; color: #2b1700; font-weight: 600;
      text-decoration: none; }
  </style>
  <p>${escapeHtml(sentence)}</p>
  <a href="${escapeHtml(replay)}">Back to the replay</a>
</html>
`;
}
