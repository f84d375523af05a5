import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { filesBelow } from '../tools/site/hash';

/** What `OLDEST_BROWSERS` (tools/site/phones.ts) lack and the type checker lets pass. Behind a "?." it does no harm. */
const TOO_NEW = [
  /\bAbortSignal\.(any|timeout)\(/,
  /\bURL\.(canParse|parse)\(/,
  /\bResponse\.json\(/,
  /\bnew (OffscreenCanvas|CompressionStream|DecompressionStream)\b/,
  /\.(checkVisibility|moveBefore|roundRect|showPicker|startViewTransition)\(/,
  /\.(hide|show|toggle)Popover\(/,
  /\brequestIdleCallback\(/,
  /\b(screen\.orientation|navigator\.(userActivation|vibrate|wakeLock))(\.|\()/,
  // Lookbehind: the whole script would fail to load.
  /\(\?<[=!]/,
];

test('the pages ask nothing of a phone that it does not have', () => {
  const code = ['src', 'pages'].flatMap(filesBelow).filter((file) => /(?<!\.test)\.ts$|\.html$/.test(file));
  const found = code.flatMap((file) => {
    const source = readFileSync(file, 'utf8');
    return TOO_NEW.flatMap((name) => (name.exec(source) ? [`${file}: ${name.exec(source)![0]}`] : []));
  });
  expect(found).toEqual([]);
});
