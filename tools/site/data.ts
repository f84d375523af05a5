import { build, type Rolldown } from 'vite';
import { hashOf, shortHash } from './hash';
import { BUILD_LOCK, withLock } from './lock';
import { remake } from './remake';
import { runScript } from './run';

interface Maker {
  /** `tools/<tool>.ts`, with whatever it keeps in `tools/<tool>/`. */
  tool: string;
  /** The exported function that writes, when it is not `make`. */
  does?: string;
  /** The folder below `.cache/` that is made. */
  folder: string;
  /** For a maker that writes one file instead of filling its folder. */
  file?: string;
}

const makers: Maker[] = [
  { tool: 'models', folder: 'public/models' },
  { tool: 'venues', folder: 'public/3dnew/venues' },
  { tool: 'venues', does: 'makePlayable', folder: 'public/race', file: 'venues-playable.json' },
  { tool: 'session', folder: 'data' },
  { tool: 'photos', folder: 'photos' },
  { tool: 'clips', folder: 'clips' },
];

/** The work that makes the boat models, venues and sample session whose makers have changed. */
export function makeData(): Array<Promise<void>> {
  return makers.map(bringUpToDate);
}

/** The folder of the sample session, made first when its makers have changed. For tests that need no more. */
export async function sampleSession(): Promise<string> {
  const maker = makers.find(({ tool }) => tool === 'session')!;
  await withLock(BUILD_LOCK, () => bringUpToDate(maker));
  return `.cache/${maker.folder}`;
}

async function bringUpToDate({ tool, does = 'make', folder, file = '' }: Maker): Promise<void> {
  await remake(folder, await keyOf(tool), (outDir) =>
    runScript('tools/site/make.ts', tool, does, `${outDir}/${file}`),
  );
}

/** Changes with the maker, all that it imports, and the files of its own folder. */
async function keyOf(tool: string): Promise<string> {
  const bundled = (await build({
    configFile: false,
    logLevel: 'error',
    build: { ssr: `tools/${tool}.ts`, write: false },
  })) as Rolldown.RolldownOutput;
  const code = bundled.output.map((part) => (part.type === 'chunk' ? part.code : '')).join('\n');
  return shortHash(code + hashOf(`tools/${tool}`, 'package-lock.json'));
}
