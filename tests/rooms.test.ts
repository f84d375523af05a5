/*
 * Checks the imports of the source tree against the table of folders in ARCHITECTURE.md, so that
 * changing a row there changes what this test allows. readRooms turns the rows into a map, roomOf
 * finds the room of a path, and faultsIn judges one file's imports as plain text. The last test
 * feeds faultsIn made-up files, so the rules themselves are checked too.
 */
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';
import { filesBelow } from '../tools/site/hash';

/** The rooms of ARCHITECTURE.md: each folder with the folders that it may import. */
const rooms = readRooms(readFileSync('ARCHITECTURE.md', 'utf8'));

function readRooms(text: string): Map<string, string[]> {
  const found = new Map<string, string[]>();
  for (const [, folder, wishes] of text.matchAll(/^\| `(.+)\/` *\|.*\| *(.+?) *\|$/gm)) {
    // The list is taken before the row itself is added, so "the above" means the earlier rows
    // only. A short name such as base becomes src/base if that row came earlier; otherwise it
    // stays as written.
    const known = [...found.keys()];
    const named = (name: string) => known.find((one) => one === name || one === `src/${name}`) ?? name;
    const allowed = wishes === 'the above' ? known : wishes!.split(', ').map(named);
    found.set(folder!, wishes === 'nothing' ? [] : allowed);
  }
  return found;
}

/**
 * The slash keeps src/base from claiming a folder like src/basement. If rooms nest, the earlier
 * row wins.
 */
const roomOf = (file: string) => [...rooms.keys()].find((room) => file.startsWith(`${room}/`));

/** What is wrong with the imports of one file. Tests bring together what the rooms keep apart. */
function faultsIn(file: string, code: string): string[] {
  const room = roomOf(file);
  if (!room && file.startsWith('src/')) return [`${file} stands in no room`];
  const isTest = !room || file.endsWith('.test.ts');
  // Only addresses that begin with # or a dot are taken, so packages like three pass unchecked.
  return [...code.matchAll(/\b(?:from|import)\s*\(?\s*['"]([#.][^'"]+)['"]/g)].flatMap(([, address]) => {
    const byName = address!.startsWith('#');
    // Both forms end as a path from the root: from src/session/a.ts, '#world/x' and '../world/x'
    // each give src/world/x.
    const target = byName ? `src/${address!.slice(1)}` : join(dirname(file), address!);
    const other = roomOf(target);
    if (other === room) return byName && room ? [`${file}: '${address}' is in the same room`] : [];
    if (target.startsWith('src/') && !byName) return [`${file}: '${address}' has a name`];
    // A file without a room counts as a test, so rooms.get is reached only with a known room.
    if (isTest || rooms.get(room)!.includes(other!)) return [];
    return [`${file}: '${address}' is out of bounds`];
  });
}

test('rooms import only what they may, by name; inside a room imports are relative', () => {
  const files = ['src', 'pages', 'service', 'tools', 'tests', 'bench'].flatMap(filesBelow);
  // This file is left out because its sample imports below would be read as real ones.
  const code = files.filter((file) => /^src|\.(ts|html)$/.test(file) && file !== 'tests/rooms.test.ts');
  expect(code.flatMap((file) => faultsIn(file, readFileSync(file, 'utf8')))).toEqual([]);
});

test.each([
  ['src/session/a.ts', "import { a } from '../world/scene/scene';", 'has a name'],
  ['src/session/a.ts', "import type { A } from '#world/scene/scene';", 'out of bounds'],
  ['src/session/a.ts', "export * from '#replay/main';", 'out of bounds'],
  ['src/session/a.ts', "const late = import('#views/tails');", 'out of bounds'],
  ['src/session/a.ts', "import {\n  a,\n} from '../../service/store';", 'out of bounds'],
  ['src/session/a.ts', "import { a } from '#session/b';", 'in the same room'],
  ['src/race/sim/boat/a.ts', "import { a } from '#texts/lang';", 'out of bounds'],
  ['src/attic/a.ts', '', 'stands in no room'],
  ['service/a.ts', "import '#replay/main';", 'out of bounds'],
  ['service/a.ts', "import { a } from '../tools/build';", 'out of bounds'],
  ['service/a.ts', "import { a } from '../src/base/geo';", 'has a name'],
  ['service/a.ts', "import { a } from '#base/geo';\nimport { b } from './store';", null],
  ['service/a.test.ts', "import { Api } from '#session/api';", null],
  ['src/session/feed/a.ts', "import { a } from '../tracks';\nimport 'three';", null],
])('%s with %s', (file, code, fault) => {
  expect(faultsIn(file, code)).toEqual(fault ? [expect.stringContaining(fault)] : []);
});
