import { build, type Rolldown } from 'vite';

/** One of the `*.page.ts` as a script for a page, and the styles that its modules bring. */
export async function pageScript(entry: string): Promise<{ code: string; styles: string[] }> {
  const { output } = (await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, rolldownOptions: { input: `tests/${entry}`, output: { format: 'iife' } } },
  })) as Rolldown.RolldownOutput;
  const styles = output.flatMap((part) => (part.type === 'asset' ? [String(part.source)] : []));
  return { code: output[0].code, styles };
}
