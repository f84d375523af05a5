const LEAST_MS = 5000;

/** Nobody stands beside a TV to reload it. A page that can't be had now must not take this one's place: then it is
 *  tried again. */
export async function reloadAfter(ms: number): Promise<void> {
  await new Promise((waited) => setTimeout(waited, ms));
  const answer = await fetch(location.href, { cache: 'no-store' }).catch(() => null);
  if (answer?.ok) location.reload();
  else void reloadAfter(Math.max(ms, LEAST_MS));
}
