import { writeFile } from 'node:fs/promises';
import { build, type Rolldown } from 'vite';
import { hashOf } from './hash';
import { OLDEST_BROWSERS } from './phones';
import { remake } from './remake';

/** Scripts that pages load by a plain address; site pages outside this tree load them too. */
export const plainScripts: Record<string, string> = {
  'i18n.js': 'src/texts/i18n.ts',
  'tf.js': 'src/texts/tf.ts',
  'authgate.js': 'src/account/gate/authgate.ts',
};

/** Those that pages import; the others run as they are and must leave no names behind. */
const modules = ['authgate.js'];

/** Bundles the pages again when their sources have changed. */
export async function buildPages(): Promise<void> {
  const key = hashOf('src', 'pages', 'vite.config.ts', 'tools/site', 'package-lock.json');
  await remake('pages', key, async (outDir) => {
    await build({ logLevel: 'warn', build: { outDir: `../${outDir}` } });
  });
}

/** Bundles the plain scripts again when their rooms have changed. */
export async function buildPlainScripts(): Promise<void> {
  const rooms = ['src/base', 'src/texts', 'src/session', 'src/account'];
  const key = hashOf(...rooms, 'tools/site', 'package-lock.json');
  await remake('scripts', key, async (outDir) => {
    for (const name of Object.keys(plainScripts)) {
      await writeFile(`${outDir}/${name}`, await plainScript(name));
    }
  });
}

/** The plain script at an address such as `i18n.js`, built on the spot. */
export async function plainScript(name: string): Promise<string> {
  const { output } = (await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      write: false,
      target: OLDEST_BROWSERS,
      modulePreload: false,
      rolldownOptions: {
        input: plainScripts[name]!,
        output: { format: modules.includes(name) ? 'es' : 'iife' },
        preserveEntrySignatures: 'strict',
      },
    },
  })) as Rolldown.RolldownOutput;
  return output[0].code;
}
