/** A clip that somebody filmed on the water. */
export interface Take {
  /** Of its files: `<name>.mp4` and the still picture `<name>.jpg`. */
  name: string;
  /** Who filmed. */
  boat: string;
  /** After the recording's start. */
  t_ms: number;
  dur_s: number;
  /** The boat that the camera follows. */
  of: string;
  /** Degrees from the picture's left edge to its right one. */
  hfov_deg: number;
  /** Of the phone above the water, metres. */
  height: number;
  /** Seconds of the clip at which a whistle blows. */
  whistles: readonly number[];
}

/** Of the picture, pixels. */
export const SIZE = { width: 640, height: 360 };
const SECOND = 1000;

export const TAKES: readonly Take[] = [
  {
    name: 'start',
    boat: 'coach-1',
    t_ms: 474 * SECOND,
    dur_s: 10,
    of: 'ltu-812',
    hfov_deg: 52,
    height: 1.9,
    // At the starting signal.
    whistles: [6],
  },
  {
    name: 'capsize',
    boat: 'coach-1',
    t_ms: 1096 * SECOND,
    dur_s: 10,
    of: 'ltu-866',
    hfov_deg: 44,
    height: 1.9,
    whistles: [2.5, 4],
  },
  {
    name: 'aboard',
    boat: 'ltu-755',
    t_ms: 2034 * SECOND,
    dur_s: 10,
    of: 'ltu-702',
    hfov_deg: 62,
    height: 0.8,
    whistles: [6],
  },
];
