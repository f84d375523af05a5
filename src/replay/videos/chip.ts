import { make, setPictured } from '#base/elements';
import { t } from '#texts/lang';
import type { Clips } from '#video/clips/clips';
import { lockedHint } from '#video/clips/lockedhint';
import './chip.css';

interface Words {
  text: string;
  title: string;
}

/** The way to the session's videos, over the timeline. It is there while there is anything to see or to do. */
export class VideoChip {
  private readonly button: HTMLButtonElement;

  constructor(
    private readonly clips: Clips,
    onclick: () => void,
  ) {
    this.button = make('button', { id: 'vchip', type: 'button', className: 'glass', hidden: true, onclick });
    document.getElementById('timeline')?.before(this.button);
  }

  render(): void {
    const words = wordsFor(this.clips);
    this.button.hidden = !words;
    if (!words) return;
    setPictured(this.button, words.text);
    this.button.title = words.title;
    this.button.ariaLabel = words.title;
  }
}

function wordsFor({ playable, rows, canAdd, isAppEditor, locked, reason }: Clips): Words | null {
  const isEditor = canAdd || isAppEditor;
  const count = isEditor ? rows.length : playable.length;
  if (!count && !isEditor)
    return locked ? { text: `🎥 ${locked} 🔒`, title: lockedHint(locked, reason) } : null;
  const text = count ? t('🎥 videos ({n})', { n: count }) : t('🎥 videos');
  const isWorking = isEditor && rows.some(({ status }) => status === 'queued' || status === 'processing');
  return {
    text: isWorking ? `${text} ⏳` : text,
    title: canAdd
      ? t('Videos of this session: add one, set its time')
      : t('Videos of this session: pick one to watch'),
  };
}
