/** iPhones ask their owner first, and only after a tap. */
interface AskingSensor {
  requestPermission?(): Promise<string>;
}

/** Hears from now on how far the phone is turned like a steering wheel, degrees, positive with the screen's right side
 *  down. False when there is no sensor or the player says no. */
export async function hearTilt(take: (tilt: number) => void): Promise<boolean> {
  try {
    const sensor = (globalThis as { DeviceOrientationEvent?: AskingSensor }).DeviceOrientationEvent;
    if (!sensor) return false;
    if (sensor.requestPermission && (await sensor.requestPermission()) !== 'granted') return false;
    window.addEventListener('deviceorientation', ({ beta, gamma }) =>
      take(tiltOf(screenAngle(), beta, gamma)),
    );
    return true;
  } catch {
    return false;
  }
}

/** The tilt on a screen turned by `angle`, from the sensor's angles front to back (beta) and left to right (gamma). */
export function tiltOf(angle: number, beta: number | null, gamma: number | null): number {
  switch (angle) {
    case 90:
      return beta ?? 0;
    case 270:
    case -90:
      return -(beta ?? 0);
    case 180:
      return -(gamma ?? 0);
    default:
      return gamma ?? 0;
  }
}

function screenAngle(): number {
  return screen.orientation?.angle || (globalThis as { orientation?: number }).orientation || 0;
}
