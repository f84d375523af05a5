import './languagerow.css';

import { make } from '#base/elements';
import { chooseLang, LANGS, lang, t } from '#texts/lang';

/** The choice of the page's language, for the end of a sheet. Its owner keeps it and tells it of another language. */
export class LanguageRow {
  readonly element = make('label', { className: 'language' });
  private readonly label = make('span');
  private readonly choice = make('select', { className: 'notranslate', translate: false });

  constructor(id: string) {
    this.choice.id = id;
    this.choice.append(
      ...LANGS.map(({ id, label }) => make('option', { value: id, lang: id, textContent: label })),
    );
    this.choice.onchange = () => void chooseLang(this.choice.value);
    this.element.append(this.label, this.choice);
    this.relang();
  }

  relang(): void {
    this.label.textContent = t('Language');
    this.choice.value = lang();
  }
}
