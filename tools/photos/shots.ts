/** A picture that somebody took on the water. */
export interface Shot {
  file: string;
  /** Who took it. */
  boat: string;
  /** After the recording's start. */
  t_ms: number;
  /** The boat in the middle of the picture. */
  of: string;
  /** Degrees, top to bottom. */
  fov: number;
  /** Of the phone above the water, metres. */
  height: number;
}

const SECOND = 1000;

export const SHOTS: readonly Shot[] = [
  // The coach stands, with a good phone.
  { file: 'coach-1.jpg', boat: 'coach-1', t_ms: 100 * SECOND, of: 'pol-2041', fov: 26, height: 1.9 },
  { file: 'coach-2.jpg', boat: 'coach-1', t_ms: 470 * SECOND, of: 'ltu-812', fov: 30, height: 1.9 },
  { file: 'coach-3.jpg', boat: 'coach-1', t_ms: 1100 * SECOND, of: 'ltu-866', fov: 24, height: 1.9 },
  { file: 'coach-4.jpg', boat: 'coach-1', t_ms: 1820 * SECOND, of: 'ltu-919', fov: 26, height: 1.9 },
  { file: 'coach-5.jpg', boat: 'coach-1', t_ms: 2405 * SECOND, of: 'ltu-866', fov: 34, height: 1.9 },
  // The sailors' phones ride low.
  { file: 'seagull-1.jpg', boat: 'ltu-755', t_ms: 355 * SECOND, of: 'ltu-640', fov: 36, height: 0.8 },
  { file: 'seagull-2.jpg', boat: 'ltu-755', t_ms: 2040 * SECOND, of: 'ltu-702', fov: 38, height: 0.8 },
  { file: 'otter-1.jpg', boat: 'ltu-903', t_ms: 1320 * SECOND, of: 'lat-214', fov: 44, height: 0.8 },
  { file: 'otter-2.jpg', boat: 'ltu-903', t_ms: 450 * SECOND, of: 'ltu-588', fov: 50, height: 0.8 },
  { file: 'heron-1.jpg', boat: 'ltu-640', t_ms: 1045 * SECOND, of: 'ltu-919', fov: 40, height: 0.8 },
  { file: 'galve-1.jpg', boat: 'galve-25', t_ms: 750 * SECOND, of: 'quiet-harbour-17', fov: 22, height: 2 },
  { file: 'galve-2.jpg', boat: 'galve-25', t_ms: 2370 * SECOND, of: 'ltu-771', fov: 22, height: 2 },
];
