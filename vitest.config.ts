import { defineConfig } from 'vitest/config';

/** What runs against the clock, as the relay’s races do: mostly waiting, and with little else beside it. */
const TIMED = '{src,service,tools,tests}/**/*.timed.test.ts';

const BUILT = 'tests/built.ts';

/** Each page test has a browser beside it, of several processes. The units fill the gaps that they leave. */
const WORKERS = '75%';

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{src,service,tools}/**/*.test.ts'],
          exclude: [TIMED],
          // Whole races are sailed here, also on a machine with other work to do.
          testTimeout: 60_000,
          // The first to ask for the sample session may have to wait while it is sailed.
          hookTimeout: 120_000,
          maxWorkers: WORKERS,
          sequence: { groupOrder: 0 },
        },
      },
      {
        test: {
          name: 'pages',
          include: ['tests/**/*.test.ts'],
          exclude: [TIMED],
          testTimeout: 120_000,
          hookTimeout: 180_000,
          globalSetup: BUILT,
          maxWorkers: WORKERS,
          sequence: { groupOrder: 0 },
        },
      },
      {
        test: {
          name: 'timed',
          include: [TIMED],
          globalSetup: BUILT,
          testTimeout: 120_000,
          hookTimeout: 180_000,
          maxWorkers: 2,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
