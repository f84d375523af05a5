import { t } from '#texts/lang';
import { toast } from '../chrome/toast';
import type { ReplayPage } from '../page';

const AFTER_MS = 1500;
const SHOWN_MS = 5000;

/** Says why another boat than the address's is on show. */
export function explainOtherBoat({ first: { asked, mine } }: ReplayPage): void {
  if (!asked || asked === mine) return;
  setTimeout(() => {
    const names = { name: asked.name, other: mine.name };
    toast(t('{name} has no positions in this session — showing {other}', names), SHOWN_MS);
  }, AFTER_MS);
}
