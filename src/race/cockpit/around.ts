import type { Input } from './input';
import type { PhoneHud } from './phone';

/** What the race's controls and lines need of the page around them. */
export interface Around {
  world: HudWorld;
  input: Pick<Input, 'holds' | 'held' | 'onLook' | 'onZoom'>;
  sound: HudSound;
  /** The big message in the middle of the picture. */
  say: (text: string, look?: Look, ms?: number) => void;
  /** The small line above the controls. */
  toast: (text: string, ms?: number) => void;
  /** The player's choices, shared with the page. */
  prefs: { phone?: boolean; markCardNever?: boolean };
  savePrefs(): void;
  /** Inside the Android app, which has no way out to other pages. */
  app: boolean;
  stats?: { ev(name: string): void } | null;
}

/** Red for a rule or a warning, green for praise. */
export type Look = '' | 'rule' | 'good';

/** The picture, as far as the controls reach into it. */
export interface HudWorld {
  readonly cam: { readonly mode: 'chase' | 'helm' | 'top' | 'free' };
  phoneHud: Pick<PhoneHud, 'canvas' | 'version' | 'due' | 'draw'> | null;
  phoneOn: boolean;
  autoLabel: string;
  onAutoMarkTap: ((markId: string) => void) | null;
  /** The player's latest move of the centreboard, a new record each time. */
  readonly boardEvt?: { readonly up: boolean } | null;
  /** The player's centreboard as it is drawn: 0 down … 1 up. */
  boardVis(): number;
  crewAct(id: string, kind: 'pump' | 'bail'): void;
  bubble(id: string, text: string, ms: number): void;
  lookBy(dx: number, dy: number): void;
  zoomBy(factor: number): void;
  lookLock(): boolean;
  phonePick(clientX: number, clientY: number): object | null;
}

export interface HudSound {
  readonly on: boolean;
  /** None until it is first switched on. */
  readonly ctx?: AudioContext;
  readonly master?: AudioNode;
}
