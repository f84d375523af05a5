import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{src,service,tools}/**/*.test.ts'],
          // Whole races are sailed here, also on a machine with other work to do.
          testTimeout: 60_000,
          // The first to ask for the sample session may have to wait while it is sailed.
          hookTimeout: 120_000,
        },
      },
      {
        test: {
          name: 'pages',
          include: ['tests/**/*.test.ts'],
          testTimeout: 120_000,
          hookTimeout: 180_000,
          fileParallelism: false,
        },
      },
    ],
  },
});
