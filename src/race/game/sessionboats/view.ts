import { make } from '#base/elements';
import { t } from '#texts/strings';
import { type Boats, ME } from './boats';

/** What the panel shows at a time. */
export interface View {
  readonly element: HTMLElement;
  /** The recorded boat that it is about. */
  readonly boat?: string;
  /** Brings the numbers up to date. */
  write(): void;
}

/** The panel's ways from one view to another. */
export interface Ways {
  toList(): void;
  toCard(id: string): void;
  toComparison(id: string): void;
}

export function dotOf(boats: Boats, id: string): HTMLElement {
  const dot = make('i', { className: 'dot' });
  dot.style.background = (id === ME ? boats.race.me.color : boats.info(id)?.color) ?? '';
  return dot;
}

/** The sail number and class, as far as the name does not tell. */
export function factsOf(boats: Boats, id: string): string[] {
  if (id === ME) return [t('cdYour')];
  const { name, sail, cls, model } = boats.info(id)!;
  // The other classes have the same name in every language.
  return [name.endsWith(sail) ? '' : sail, model === 'keelboat' ? t('cdKeelboat') : cls].filter(Boolean);
}

export function nameOf(boats: Boats, id: string): string {
  return id === ME ? t('cdYou') : boats.info(id)!.name;
}
