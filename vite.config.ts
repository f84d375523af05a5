import { resolve } from 'node:path';
import { defineConfig } from 'vite';
import { OLDEST_BROWSERS } from './tools/site/phones.ts';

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
      },
    },
  },
  server: { fs: { allow: ['..'] } },
});
