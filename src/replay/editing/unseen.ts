import { t } from '#texts/lang';
import { toast } from '../chrome/toast';

const SHOWN_MS = 5000;

/** For what was saved, and could then not be read again. */
export function sayUnseen(): void {
  toast(t('Saved — reload the page to see it'), SHOWN_MS);
}
