import type { IncomingMessage, ServerResponse } from 'node:http';
import { escapeHtml } from '#base/html';

/** Pages that the replay links to and that only the real service has. */
const PAGES: Record<string, string> = {
  '/debrief': 'The debrief is',
  '/tv.html': 'The big screen is',
  '/v1/': 'The coach tools are',
};

/** What the replay's links say of the moment they were followed from. */
const MOMENT_KEYS = ['session', 'at', 't', 'boat'];

/** Tells a visitor of such a page that it is not here, with the way back; answers whether it did. */
export function answerElsewhere(req: IncomingMessage, res: ServerResponse): boolean {
  const [path = '', query] = (req.url ?? '').split(/\?(.*)/s);
  if (req.method !== 'GET' || !Object.hasOwn(PAGES, path)) return false;
  const moment = [...new URLSearchParams(query)].filter(([key]) => MOMENT_KEYS.includes(key));
  const replay = `/3dnew/?${new URLSearchParams(moment)}`;
  res.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-cache' });
  res.end(pageOf(`${PAGES[path]} not part of this local site.`, replay));
  return true;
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
