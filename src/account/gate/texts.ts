/**
 * Holds the few sentences that the gate shows and picks them by language. Each exported text
 * function goes through `textsOf`, which falls back to English, so a caller may hand in any
 * language tag or none. `{n}` in a text marks the place of the number that `waitText` works out.
 */
type Texts = Record<'checking' | 'min' | 'sec' | 'fail' | 'box', string>;

/** The gate's own words: it also serves pages that have no dictionaries. */
const TEXTS: Readonly<Record<string, Texts>> = {
  en: {
    checking: 'Checking…',
    min: 'Too many tries — wait {n} min',
    sec: 'Too many tries — wait {n} s',
    fail: 'The security check did not finish — try again in a minute.',
    box: 'Quick security check',
  },
  lt: {
    checking: 'Tikrinama…',
    min: 'Per daug bandymų — palaukite {n} min.',
    sec: 'Per daug bandymų — palaukite {n} s',
    fail: 'Saugumo patikra nepavyko — bandykite po minutės.',
    box: 'Trumpa saugumo patikra',
  },
  lv: {
    checking: 'Pārbauda…',
    min: 'Pārāk daudz mēģinājumu — uzgaidiet {n} min',
    sec: 'Pārāk daudz mēģinājumu — uzgaidiet {n} s',
    fail: 'Drošības pārbaude neizdevās — mēģiniet pēc minūtes.',
    box: 'Īsa drošības pārbaude',
  },
  it: {
    checking: 'Verifica…',
    min: 'Troppi tentativi — attendi {n} min',
    sec: 'Troppi tentativi — attendi {n} s',
    fail: 'Il controllo di sicurezza non è riuscito — riprova tra un minuto.',
    box: 'Breve controllo di sicurezza',
  },
  pl: {
    checking: 'Sprawdzanie…',
    min: 'Zbyt wiele prób — poczekaj {n} min',
    sec: 'Zbyt wiele prób — poczekaj {n} s',
    fail: 'Kontrola bezpieczeństwa nie powiodła się — spróbuj za minutę.',
    box: 'Krótka kontrola bezpieczeństwa',
  },
  sv: {
    checking: 'Kontrollerar…',
    min: 'För många försök — vänta {n} min',
    sec: 'För många försök — vänta {n} s',
    fail: 'Säkerhetskontrollen blev inte klar — försök igen om en minut.',
    box: 'Snabb säkerhetskontroll',
  },
  el: {
    checking: 'Έλεγχος…',
    min: 'Πάρα πολλές προσπάθειες — περιμένετε {n} λεπτά',
    sec: 'Πάρα πολλές προσπάθειες — περιμένετε {n} δευτ.',
    fail: 'Ο έλεγχος ασφαλείας δεν ολοκληρώθηκε — δοκιμάστε ξανά σε ένα λεπτό.',
    box: 'Σύντομος έλεγχος ασφαλείας',
  },
};

const MINUTE = 60;

export function checkingText(lang?: string): string {
  return textsOf(lang).checking;
}

export function failText(lang?: string): string {
  return textsOf(lang).fail;
}

export function boxText(lang?: string): string {
  return textsOf(lang).box;
}

/** How long to wait before the next try; without a number of seconds it is a minute. */
export function waitText(seconds?: number, lang?: string): string {
  // Zero and what is no number become a minute; fractions round up, and the least is 1 s, so 0.2
  // gives 1.
  const wait = Math.max(1, Math.ceil(Number(seconds) || MINUTE));
  const { min, sec } = textsOf(lang);
  // Minutes round up, so that nobody is told to come back too early: 59 stays seconds, 60 is 1
  // min, 61 is 2 min.
  return wait < MINUTE ? fill(sec, wait) : fill(min, Math.ceil(wait / MINUTE));
}

/** The language of the document, else of the browser. */
export function pageLanguage(): string {
  // Also works where there is no document or navigator; an empty `lang` on the page counts as
  // none.
  return globalThis.document?.documentElement.lang || globalThis.navigator?.language || 'en';
}

function textsOf(lang = 'en'): Texts {
  // Only the part before the first hyphen counts, in any case: 'sv-SE' gives 'sv', 'LT' gives
  // 'lt'.
  const id = lang.toLowerCase().split('-')[0]!;
  // Looks at the table's own keys only: 'constructor' would otherwise find an inherited function
  // instead of texts.
  return Object.hasOwn(TEXTS, id) ? TEXTS[id]! : TEXTS.en!;
}

function fill(text: string, n: number): string {
  // Replaces the first `{n}` only, so a text may hold no more than one.
  return text.replace('{n}', String(n));
}
