/** The exact forms of the two kinds of dictionary. */
export interface Form {
  folder: string;
  fileOf(language: string): string;
  /** Throws when the text has another form. */
  read(text: string, language: string): Record<string, string>;
  write(entries: readonly (readonly [key: string, value: string])[], language: string): string;
}

const HEAD =
  '// Texts of the pages by their English wording.\n// To be changed through tools/dictionaries.ts.\n';

/** A page script that leaves a global behind. */
export const siteForm: Form = {
  folder: 'pages/i18n',
  fileOf: (language) => `${language}.js`,
  read(text, language) {
    const [, entries] = text.match(/^(?:\/\/.*\n){2}window\.(?:I18N_[A-Z]{2}) = (\{\n.*\n\});\n$/s) ?? [];
    if (!entries || !text.includes(`window.I18N_${language.toUpperCase()} = `))
      throw new Error('not a dictionary');
    return JSON.parse(entries);
  },
  write: (entries, language) =>
    `${HEAD}window.I18N_${language.toUpperCase()} = ${objectOf(entries, '  ')};\n`,
};

/** A JSON document. */
export const gameForm: Form = {
  folder: 'pages/race/i18n',
  fileOf: (language) => `${language}.json`,
  read: (text) => JSON.parse(text),
  write: (entries) => `${objectOf(entries, ' ')}\n`,
};

function objectOf(entries: readonly (readonly [string, string])[], indent: string): string {
  const lines = entries.map(([key, value]) => `${indent}${JSON.stringify(key)}: ${JSON.stringify(value)}`);
  return `{\n${lines.join(',\n')}\n}`;
}
