import { cp, mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join, relative, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';
import { filesBelow, shortHash } from './hash';

/** `dist/release.json`: every shipped file by its address, with its short hash and size in bytes. */
type Release = Record<string, { h: string; n: number }>;

/** What the site is put together from: a folder here, and the address it is served below. */
const parts: Array<[folder: string, address: string]> = [
  ['.cache/pages', ''],
  ['.cache/scripts', ''],
  ['.cache/public', ''],
  ['pages/i18n', 'i18n'],
  ['pages/race/i18n', 'race/i18n'],
  ['pages/3dnew/venues-auto', '3dnew/venues-auto'],
];

const worthPacking = /\.(html|js|css|json|svg|txt|glb)$/;
const smallestPacked = 1000;

/** Whose work the pages carry: that asks for its licence beside it. */
const carried = ['three', '@fontsource-variable/bricolage-grotesque', '@fontsource-variable/instrument-sans'];

/** Browsers ask by a file's age whether theirs is still good. */
const sameAge = { preserveTimestamps: true };

/** Puts the made parts together in `dist/`, in one step, so that nobody ever sees half a release. */
export async function release(): Promise<void> {
  const sources = sourcesByAddress();
  const next: Release = {};
  for (const [address, source] of sources) {
    const content = await readFile(source);
    next[address] = { h: shortHash(content), n: content.length };
  }
  const manifest = `${JSON.stringify(next, null, 1)}\n`;
  const formerManifest = await readFile('dist/release.json', 'utf8').catch(() => '{}');
  if (manifest === formerManifest) return;

  const former = JSON.parse(formerManifest) as Release;
  const fresh = '.cache/new/dist';
  await rm(fresh, { recursive: true, force: true });
  await Promise.all(
    [...sources].map(async ([address, source]) => {
      const target = join(fresh, address);
      await mkdir(dirname(target), { recursive: true });
      await cp(source, target, sameAge);
      if (!worthPacking.test(address) || next[address]!.n < smallestPacked) return;
      const unchanged = former[address]?.h === next[address]!.h;
      if (!(unchanged && (await copyPacked(join('dist', address), target)))) await pack(target);
    }),
  );
  await writeFile(join(fresh, 'release.json'), manifest);
  await rm('dist', { recursive: true, force: true });
  await rename(fresh, 'dist');
}

function sourcesByAddress(): Map<string, string> {
  const sources = new Map<string, string>();
  for (const [folder, address] of parts) {
    for (const file of filesBelow(folder)) {
      sources.set(join(address, relative(folder, file)).split(sep).join('/'), file);
    }
  }
  for (const name of carried) {
    sources.set(`licences/${name.split('/').at(-1)}.txt`, `node_modules/${name}/LICENSE`);
  }
  // The front door is the replay's own document; its base address keeps every link in place.
  sources.set('index.html', sources.get('3dnew/index.html')!);
  return new Map([...sources].sort(([a], [b]) => (a < b ? -1 : 1)));
}

async function pack(file: string): Promise<void> {
  const content = await readFile(file);
  const [br, gz] = await Promise.all([
    promisify(brotliCompress)(content),
    promisify(gzip)(content, { level: 9 }),
  ]);
  await Promise.all([writeFile(`${file}.br`, br), writeFile(`${file}.gz`, gz)]);
}

async function copyPacked(from: string, to: string): Promise<boolean> {
  try {
    await Promise.all([cp(`${from}.br`, `${to}.br`, sameAge), cp(`${from}.gz`, `${to}.gz`, sameAge)]);
    return true;
  } catch {
    return false;
  }
}
