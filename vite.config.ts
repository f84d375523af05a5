import { resolve } from 'node:path';
import { defineConfig, type Plugin } from 'vite';
import { opensAgain } from './tools/site/openagain.ts';
import { OLDEST_BROWSERS } from './tools/site/phones.ts';

/** Modules of the broadcast that TV pages outside this tree import by these addresses. */
const modules = ['broadcast/cast', 'broadcast/hud', 'broadcast/objects', 'broadcast/director'];

/** What Vite puts around each `import()`. Ours lets one be done again after it failed. */
const importWhole: Plugin = {
  name: 'import-whole',
  enforce: 'pre',
  apply: 'build',
  load: {
    filter: { id: /^\0vite\/preload-helper/ },
    handler: () =>
      `export { importWhole as __vitePreload } from ${JSON.stringify(resolve('src/base/scripts.ts'))}`,
  },
};

/** The pages' own build; everything else the site ships is put beside it by `tools/build.ts`. */
export default defineConfig({
  root: 'pages',
  base: './',
  publicDir: '../.cache/public',
  plugins: [importWhole, opensAgain],
  build: {
    outDir: '../.cache/pages',
    copyPublicDir: false,
    emptyOutDir: true,
    target: OLDEST_BROWSERS,
    // A script that needs no others is named all the same.
    modulePreload: {
      resolveDependencies: (file, needed, { hostType }) =>
        hostType === 'js' && !needed.length ? [file] : needed,
    },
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
        // Its compressor moves functions with one caller into it, where each call makes them anew: in every frame, for
        // every boat.
        minify: { compress: false, mangle: true, codegen: true },
        entryFileNames: ({ name }) => (modules.includes(name) ? '[name].js' : 'assets/[name]-[hash].js'),
      },
      preserveEntrySignatures: 'exports-only',
    },
  },
  server: { fs: { allow: ['..'] } },
});
