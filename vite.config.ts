import { resolve } from 'node:path';
import { defineConfig } from 'vite';
import { OLDEST_BROWSERS } from './tools/site/phones.ts';

/** Modules of the broadcast that TV pages outside this tree import by these addresses. */
const modules = ['broadcast/cast', 'broadcast/hud', 'broadcast/objects', 'broadcast/director'];

/** The pages' own build; everything else the site ships is put beside it by `tools/build.ts`. */
export default defineConfig({
  root: 'pages',
  base: './',
  publicDir: '../.cache/public',
  build: {
    outDir: '../.cache/pages',
    copyPublicDir: false,
    emptyOutDir: true,
    target: OLDEST_BROWSERS,
    chunkSizeWarningLimit: 1000,
    rolldownOptions: {
      input: {
        replay: resolve('pages/3dnew/index.html'),
        race: resolve('pages/race/index.html'),
        mark: resolve('pages/robotbuoy/index.html'),
        tv: resolve('pages/tv.html'),
        ...Object.fromEntries(modules.map((name) => [name, resolve(`pages/${name}.ts`)])),
      },
      output: {
        entryFileNames: ({ name }) => (modules.includes(name) ? '[name].js' : 'assets/[name]-[hash].js'),
      },
      preserveEntrySignatures: 'exports-only',
    },
  },
  server: { fs: { allow: ['..'] } },
});
