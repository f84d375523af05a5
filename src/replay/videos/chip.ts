import { make, pictured } from '#base/elements';
import { t } from '#texts/lang';
import { type Clips, isWorkedOn } from '#video/clips/clips';
import { lockedHint } from '#video/clips/lockedhint';
import './chip.css';

interface Words {
  text: string;
  title: string;
  /** What stands after the text: a clip is on its way, or all are for others. */
  sign?: keyof typeof SIGNS | false;
}

const SIGNS = { working: '⏳', locked: '🔒' };

/** The way to the session's videos, over the timeline. It is there while there is anything to see or to do. */
export class VideoChip {
  private readonly button: HTMLButtonElement;

  constructor(
    private readonly clips: Clips,
    onclick: () => void,
  ) {
    this.button = make('button', { id: 'vchip', type: 'button', className: 'glass', hidden: true, onclick });
    this.button.dataset.covers = '';
    document.getElementById('timeline')?.before(this.button);
  }

  render(): void {
    const words = wordsFor(this.clips);
    this.button.hidden = !words;
    if (!words) return;
    const { text, sign } = words;
    const signs = sign ? [make('i', { className: sign, textContent: SIGNS[sign] })] : [];
    this.button.replaceChildren(...pictured(text), ...signs);
    this.button.title = words.title;
    this.button.ariaLabel = words.title;
  }
}

function wordsFor({ playable, rows, canAdd, isAppEditor, locked, reason }: Clips): Words | null {
  const isEditor = canAdd || isAppEditor;
  const count = isEditor ? rows.length : playable.length;
  if (!count && !isEditor) {
    return locked ? { text: `🎥 ${locked}`, sign: 'locked', title: lockedHint(locked, reason) } : null;
  }
  const isWorking = isEditor && rows.some(isWorkedOn);
  const text = count ? t('🎥 videos ({n})', { n: count }) : t('🎥 videos');
  return {
    text,
    sign: isWorking && 'working',
    title: canAdd
      ? t('Videos of this session: add one, set its time')
      : t('Videos of this session: pick one to watch'),
  };
}
