type Gate = typeof import('./authgate');

/** The gate as the site ships it; null when it cannot be loaded. Pages stand one folder below it. */
export async function loadGate(): Promise<Gate | null> {
  const address = new URL('../authgate.js', document.baseURI).href;
  const gate: Partial<Gate> | null = await import(/* @vite-ignore */ address).catch(() => null);
  return gate?.authPost ? (gate as Gate) : null;
}
