/*
 * Bundles the worker script once, starts a thread per core but no more threads than heats, and
 * lets them draw heats from a shared counter until none is left. A thread gets its next heat when
 * its last report is in, so one slow race does not hold up the rest.
 */
import { availableParallelism } from 'node:os';
import { resolve } from 'node:path';
import { Worker } from 'node:worker_threads';
import { build } from 'vite';
import type { Heat, HeatReport } from './sail';

const OUT_DIR = '.cache/regatta';

/** Sails every heat, as many at a time as there are cores; the reports come in the order of the heats. */
export async function sailAll(
  heats: readonly Heat[],
  onReport: (done: number) => void,
): Promise<HeatReport[]> {
  const script = await bundleWorker();
  const reports: HeatReport[] = new Array(heats.length);
  let next = 0;
  let done = 0;
  const sailWith = async (worker: Worker) => {
    while (next < heats.length) {
      // Nothing is awaited between reading and raising the counter, so two crews cannot take the
      // same heat.
      const index = next++;
      reports[index] = await ask(worker, heats[index]!);
      onReport(++done);
    }
  };
  const crew = Array.from(
    { length: Math.min(heats.length, availableParallelism()) },
    () => new Worker(script),
  );
  try {
    await Promise.all(crew.map(sailWith));
  } finally {
    // This runs after a failure too, since a thread that listens for messages would keep the
    // process from ending.
    await Promise.all(crew.map((worker) => worker.terminate()));
  }
  return reports;
}

function ask(worker: Worker, heat: Heat): Promise<HeatReport> {
  return new Promise((done, fail) => {
    const finish = (report: HeatReport) => {
      // The same worker is asked again for its next heat, so without this the error listeners
      // would pile up.
      worker.off('error', fail);
      done(report);
    };
    worker.once('message', finish).once('error', fail).postMessage(heat);
  });
}

/** Workers do not read TypeScript, and a bundle runs faster. */
async function bundleWorker(): Promise<string> {
  await build({
    configFile: false,
    logLevel: 'warn',
    ssr: { noExternal: true },
    build: {
      ssr: true,
      outDir: OUT_DIR,
      target: 'node20',
      rolldownOptions: {
        input: 'tools/regatta/worker.ts',
        output: { format: 'es', entryFileNames: 'worker.mjs' },
      },
    },
  });
  return resolve(OUT_DIR, 'worker.mjs');
}
