import type { TestProject } from 'vitest/node';
import { runScript } from '../tools/site/run';

const build = () => runScript('tools/build.ts');

/** Builds the site from the sources of this moment, once for all files of a run. */
export default async function setup(project: TestProject): Promise<void> {
  project.onTestsRerun(build);
  await build();
}
