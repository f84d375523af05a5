import { wrap360 } from '#base/geo';
import { lastAtOrBefore } from '#base/search';
import { tryAgain } from '#base/tryagain';
import type { Api } from '#session/api';
import { jsonOf } from '#session/request';
import type { CameraPose, CameraSample, Clip } from '../types';
import { parseSamples } from './record';
import { clipPath, signedRequest } from './service';

/** Where each clip's camera stood and looked. A clip is asked about once in a page's life. */
export class ClipPoses {
  /** Null: on its way, or there is none. */
  private readonly tracks = new Map<string, CameraSample[] | null>();

  constructor(
    private readonly api: Api,
    private readonly token: () => string,
  ) {}

  /** Has the clip's camera read, unless it was before. */
  ensure({ id }: Clip): void {
    if (this.tracks.has(id)) return;
    this.tracks.set(id, null);
    void this.read(id);
  }

  /** Writes the camera at a second of its clip; false while or where it isn't known. */
  at(clip: Clip, second: number, result: CameraPose): boolean {
    const samples = this.tracks.get(clip.id);
    return !!samples && poseAt(samples, second, result);
  }

  private async read(id: string): Promise<void> {
    const address = this.api.url(clipPath(id, '/pose'));
    const ask = () => signedRequest(address, this.token(), jsonOf<unknown>);
    const answer = await tryAgain(ask).catch(() => null);
    this.tracks.set(id, parseSamples(answer));
  }
}

/** The camera at a second of its clip; before the first sample and after the last it stands still. */
export function poseAt(samples: readonly CameraSample[], second: number, result: CameraPose): boolean {
  if (!samples.length) return false;
  const before = lastAtOrBefore(samples, second, secondOf);
  const a = samples[Math.max(0, before)]!;
  const b = samples[Math.min(before + 1, samples.length - 1)]!;
  const share = a === b ? 0 : (second - a[0]) / (b[0] - a[0]);
  result.lat = mix(a[1], b[1], share);
  result.lon = mix(a[2], b[2], share);
  result.az = wrap360(a[3] + shortTurn(a[3], b[3]) * share);
  result.el = mix(a[4], b[4], share);
  result.roll = mix(a[5], b[5], share);
  result.conf = mix(a[6], b[6], share);
  return true;
}

function secondOf(sample: CameraSample): number {
  return sample[0];
}

function mix(a: number, b: number, share: number): number {
  return a + (b - a) * share;
}

/** From one bearing to another; an exact half turn goes clockwise. */
function shortTurn(a: number, b: number): number {
  return 180 - wrap360(180 - (b - a));
}
