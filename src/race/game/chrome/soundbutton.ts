import { Sound } from '#sound/sound';
import type { GamePrefs } from '../prefs';

/** The game's sound with its switch, a picture without words. */
export function makeSound(button: HTMLElement, prefs: GamePrefs, savePrefs: () => void): Sound {
  const sound = new Sound(button);
  sound.render = () => {
    button.textContent = sound.on ? '🔊' : '🔇';
    button.setAttribute('aria-pressed', String(sound.on));
  };
  sound.render();
  button.addEventListener('click', () => {
    prefs.sound = sound.on;
    prefs.soundSet = true;
    savePrefs();
  });
  return sound;
}

/** Inside the app the sound is on from the start, as far as the device lets it: else from the first tap on. */
export function soundFromStart(sound: Sound): void {
  sound.toggle();
  if (sound.ctx?.state !== 'suspended') return;
  const wake = () => void sound.ctx?.resume();
  document.addEventListener('pointerdown', wake, { capture: true, once: true });
}
