const LONGEST_LOAD_MS = 10_000;

/** Loads another site's script when it is first needed, once for all who need it. A load that fails or takes too long
 *  is forgotten: the next call tries again. */
export function scriptLoader(address: string): () => Promise<void> {
  let loading: Promise<void> | null = null;
  return () => {
    loading ??= load(address).catch((error) => {
      loading = null;
      throw error;
    });
    return loading;
  };
}

function load(address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    const fail = () => {
      clearTimeout(timer);
      script.remove();
      reject(new Error(`No script came from ${address}`));
    };
    const timer = setTimeout(fail, LONGEST_LOAD_MS);
    script.onload = () => {
      clearTimeout(timer);
      resolve();
    };
    script.onerror = fail;
    script.async = true;
    script.src = address;
    document.head.append(script);
  });
}
