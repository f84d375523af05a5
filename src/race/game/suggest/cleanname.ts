const LONGEST = 80;
const SHORTEST = 2;

/** Control characters, and those that nobody sees. */
const UNSEEN = /[\p{Cc}\u200b-\u200f\u2028-\u202e\u2060-\u206f\ufeff]/gu;
const MARKUP = /<[^>]*>|[<>]/g;
const SITE_OR_MAIL = /:\/\/|www\.|\S@\S/i;
const DOMAIN =
  /[a-z\d-]{2,}\.(com|net|org|lt|lv|ee|pl|de|eu|io|ru|ua|info|xyz|me|app|dev|co|uk|fi|se|no|dk)\b/i;

/** A place's name as it can be passed on; null for what is none, such as a link or an address. */
export function cleanName(value: unknown): string | null {
  if (typeof value !== 'string') return null;
  const words = value.replace(UNSEEN, ' ').replace(MARKUP, ' ').split(/\s+/).filter(Boolean);
  const name = words.join(' ').slice(0, LONGEST).trim();
  const isName = name.length >= SHORTEST && /\p{L}/u.test(name);
  return isName && !SITE_OR_MAIL.test(name) && !DOMAIN.test(name) ? name : null;
}
