import { jsonOf, request } from '#session/request';
import { scriptLoader } from '../script';
import { boxText, pageLanguage } from './texts';

/** The part of the provider's script that the gate uses. */
interface Turnstile {
  render(
    place: HTMLElement,
    options: {
      sitekey: string;
      callback(token: string): void;
      'error-callback'(): void;
      'expired-callback'(): void;
      'timeout-callback'(): void;
    },
  ): string;
  remove(widget: string): void;
}

const SCRIPT = String(
  import.meta.env?.VITE_TURNSTILE_SCRIPT ||
    'https://challenges.cloudflare.com/turnstile/v0/api.js?render=explicit',
);
const PATIENCE_MS = 90_000;

const loadScript = scriptLoader(SCRIPT);

interface FormTokenOptions {
  fetch?: typeof fetch;
  lang?: string;
}

/** A token that a public form sends along; null when the service asks for none or the check did not finish. */
export async function formToken(
  base: string,
  { fetch: read, lang }: FormTokenOptions = {},
): Promise<string | null> {
  const config = await request(`${base}/v1/auth/config`, jsonOf<Record<string, unknown>>, { read }).catch(
    () => null,
  );
  const key = config?.turnstile_site_key;
  return typeof key === 'string' && key ? turnstileToken(key, lang) : null;
}

/** Has the viewer pass the provider's check in a box over the page; null when that does not come to an end. */
export async function turnstileToken(siteKey: string, lang = pageLanguage()): Promise<string | null> {
  const turnstile = await loadTurnstile().catch(() => null);
  if (!turnstile) return null;

  const { layer, box, place, closer } = makeBox(boxText(lang));
  const focused = document.activeElement as HTMLElement | null;
  document.body.append(layer);
  box.focus();
  const patience = setTimeout(() => closer.click(), PATIENCE_MS);
  let widget: string | undefined;
  const token = await new Promise<string | null>((resolve) => {
    const giveUp = () => resolve(null);
    closer.onclick = giveUp;
    try {
      widget = turnstile.render(place, {
        sitekey: siteKey,
        callback: resolve,
        'error-callback': giveUp,
        'expired-callback': giveUp,
        'timeout-callback': giveUp,
      });
    } catch {
      giveUp();
    }
  });
  clearTimeout(patience);
  try {
    if (widget !== undefined) turnstile.remove(widget);
  } catch {
    // The widget leaves the page with the layer in any case.
  }
  layer.remove();
  focused?.focus();
  return token;
}

async function loadTurnstile(): Promise<Turnstile | undefined> {
  const provider = () => (globalThis as { turnstile?: Turnstile }).turnstile;
  if (!provider()) await loadScript();
  return provider();
}

/** Its style stands here, as pages without this site's style sheets show it, too. */
function makeBox(title: string) {
  const layer = document.createElement('div');
  layer.id = 've-turnstile';
  layer.style.cssText =
    'position:fixed;inset:0;z-index:10050;display:grid;place-items:center;background:rgb(0 0 0 / 60%)';
  const box = document.createElement('div');
  box.role = 'dialog';
  box.ariaModal = 'true';
  box.ariaLabel = title;
  box.tabIndex = -1;
  box.style.cssText =
    'position:relative;min-width:300px;padding:16px;border-radius:14px;background:#0b2a38;color:#f1f8f9;font:600 15px/1.4 system-ui,sans-serif';
  const place = document.createElement('div');
  place.style.cssText = 'min-height:65px;margin-top:14px';
  const closer = document.createElement('button');
  closer.type = 'button';
  closer.textContent = '✕';
  closer.style.cssText =
    'position:absolute;top:4px;right:4px;width:44px;height:44px;border:0;background:none;color:inherit;font:inherit;cursor:pointer';
  box.append(title, closer, place);
  layer.append(box);
  return { layer, box, place, closer };
}
