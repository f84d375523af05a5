import type { Projector } from '#base/geo';
import { type CourseRecord, courseItems, type Gates, type RaceLine } from '#session/activity';
import type { Api } from '#session/api';
import { readSometime } from '#session/api/sometime';
import type { CourseLine, CourseMark, ScenePoint } from '../types';

/** Where a mark or a line's end lies: at a boat as long as that has a position, else where it was dropped. */
export interface Place {
  boat: string | null;
  dropped: ScenePoint | null;
}

export interface Course {
  marks: (CourseMark & Place & { name: string })[];
  lines: (CourseLine & { kind: 'start' | 'finish'; a: Place; b: Place })[];
}

interface GatesAnswer {
  gates?: Gates | null;
  /** Nobody set them: the service made them up from the race line. */
  implicit?: boolean;
}

/** Reads the session's course, however long that takes; what the service does not have was not set. */
export async function readCourse(
  api: Pick<Api, 'json'>,
  projector: Pick<Projector, 'toXZ'>,
): Promise<Course> {
  const [course, line, gates] = await Promise.all([
    readSometime<{ course?: CourseRecord | null }>(api, '/course'),
    readSometime<{ line?: RaceLine | null }>(api, '/race-line'),
    readSometime<GatesAnswer>(api, '/gates'),
  ]);
  const { marks, lines } = courseItems(course?.course, line?.line, gates?.implicit ? null : gates?.gates);

  const place = ({ boat, lat, lon }: { boat?: string | null; lat?: number | null; lon?: number | null }) => ({
    boat: boat ?? null,
    dropped: Number.isFinite(lat) && Number.isFinite(lon) ? projector.toXZ(lat!, lon!) : null,
  });
  return {
    marks: marks.map((mark) => ({ name: mark.name, ...place(mark) })),
    lines: lines.map(({ kind, a, b }) => ({ kind, a: place(a), b: place(b) })),
  };
}
