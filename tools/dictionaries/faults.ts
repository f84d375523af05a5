/** What is wrong with a translation, or nothing: it must say in another language what the English text does, with the
 *  same values, lines and markup. */
export function faultIn(english: string, value: unknown): string | null {
  if (typeof value !== 'string' || !value.trim()) return 'no text';
  if (value !== value.normalize('NFC')) return 'letters in pieces';
  for (const [what, pattern] of Object.entries(KEPT)) {
    const [before, after] = [english, value].map((text) => (text.match(pattern) ?? []).sort().join(' '));
    if (before !== after) return `${what}: ${before || 'none'} became ${after || 'none'}`;
  }
  return null;
}

const KEPT = {
  placeholders: /\{\w*\}?|\}/g,
  'line breaks': /\n/g,
  markup: /<[^>]*>|&\w+;/g,
};
