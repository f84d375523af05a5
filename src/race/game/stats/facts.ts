/** What the statistics know of a visitor, made coarse enough that it names nobody. */

type Signals = { globalPrivacyControl?: unknown; doNotTrack?: unknown; msDoNotTrack?: unknown };

/** Whether the browser asks not to be tracked, in any of the ways that browsers have for it. */
export function dontTrack(nav: object, win: object): boolean {
  const { globalPrivacyControl, doNotTrack, msDoNotTrack } = nav as Signals;
  return (
    globalPrivacyControl === true || [doNotTrack, (win as Signals).doNotTrack, msDoNotTrack].includes('1')
  );
}

const TABLET_PX = 600;

export function deviceClass(coarse: boolean, shortSide: number): 'desktop' | 'phone' | 'tablet' {
  if (!coarse) return 'desktop';
  return shortSide < TABLET_PX ? 'phone' : 'tablet';
}

const DOMAIN = /^[a-z\d.-]+\.[a-z]{2,24}$/;
const LONGEST_DOMAIN = 80;

/** The site that led here, without its page; empty for this one and for anything that is no domain. */
export function refDomain(ref: string, host: string): string {
  try {
    const { hostname } = new URL(ref);
    return hostname !== host && DOMAIN.test(hostname) ? hostname.slice(0, LONGEST_DOMAIN) : '';
  } catch {
    return '';
  }
}

export function fpsBucket(fps: number): string {
  if (fps < 20) return 'lt20';
  if (fps < 30) return '20-30';
  if (fps < 45) return '30-45';
  return fps < 55 ? '45-55' : '55up';
}

/** A short id as it is; undefined for any other text, which may be somebody's own words. */
export function slug(value: unknown): string | undefined {
  return typeof value === 'string' && /^[a-z\d][a-z\d_-]{0,39}$/.test(value) ? value : undefined;
}

/** The upper one of the two in the middle. */
export function median(values: readonly number[]): number | undefined {
  return [...values].sort((a, b) => a - b)[values.length >> 1];
}
