import type { CatalogEntry, Phone } from '../catalog';
import type { Fix, JoltRow, RecordedBoat, Recording } from '../recording';
import type { BoatEdit } from '../state';

/** About ten metres beside the boat that a phone's own track is taken from, as degrees of longitude. */
const ABREAST = 1.5e-4;

/** What an entry shows of the sample. */
export function recordingOf({ phones }: CatalogEntry, sample: Recording): Recording {
  if (!phones) return sample;
  const of = <T>(take: (phone: Phone) => T) => Object.fromEntries(phones.map((one) => [one.id, take(one)]));
  return {
    ...sample,
    boats: phones.map(({ id, name, beside }) => ({
      ...sample.boats.find(({ boat_id }) => boat_id === beside)!,
      boat_id: id,
      row: { boat_type: 'optimist', display_name: name },
    })),
    fixes: of(({ beside }) =>
      sample.fixes[beside]!.map(([t, lon, ...rest]): Fix => [t, lon + ABREAST, ...(rest as [number])]),
    ),
    timelines: of(({ beside }) => sample.timelines[beside] ?? []),
    jolts: [],
    photos: [],
  };
}

interface Guests {
  recording: Recording;
  /** What was written on the boats there. */
  edits: Record<string, BoatEdit>;
  /** From the guests' own times to the host's, ms. */
  shift: number;
  /** Later fixes stay where they are; in the host's times. */
  until: number;
}

/** A recording with the boats and tracks of another moved into it. */
export function withGuests(host: Recording, { recording, edits, shift, until }: Guests): Recording {
  const fixes = { ...host.fixes };
  for (const [boat, all] of Object.entries(recording.fixes)) {
    const moved = all
      .filter(([t]) => t + shift <= until)
      .map(([t, ...rest]): Fix => [t + shift, ...(rest as [number, number])]);
    fixes[boat] = [...(fixes[boat] ?? []), ...moved].sort(([a], [b]) => a - b);
  }
  const timelines = { ...host.timelines };
  for (const [boat, pieces] of Object.entries(recording.timelines)) {
    timelines[boat] = [...(timelines[boat] ?? []), ...pieces.map((piece) => later(piece, shift))];
  }
  return {
    ...host,
    fixes,
    timelines,
    boats: [
      ...host.boats,
      ...recording.boats
        .filter((guest) => !host.boats.some(({ boat_id }) => boat_id === guest.boat_id))
        .map((guest) => edited(guest, edits[guest.boat_id]))
        .map((guest) => ({
          ...guest,
          trimmed: guest.trimmed && { ...guest.trimmed, at_ms: guest.trimmed.at_ms + shift },
        })),
    ],
    jolts: [...host.jolts, ...recording.jolts.map((row) => laterJolts(row, shift))],
    photos: [
      ...(host.photos ?? []),
      ...(recording.photos ?? []).map((photo) => ({ ...photo, t_ms: photo.t_ms + shift })),
    ],
    from_ms: Math.min(host.from_ms ?? 0, (recording.from_ms ?? 0) + shift),
    length_ms: Math.max(host.length_ms, recording.length_ms + shift),
  };
}

/** A boat as an editor has named and sorted it. */
export function edited(boat: RecordedBoat, edit: BoatEdit = {}): RecordedBoat {
  const { display_name, boat_type, hidden, role = boat.role } = edit;
  return {
    ...boat,
    role,
    row: {
      ...boat.row,
      ...(display_name === undefined ? {} : { display_name: display_name || null, display_name_lt: null }),
      ...(boat_type === undefined ? {} : { boat_type }),
      ...(hidden === undefined ? {} : { hidden }),
    },
  };
}

function later<Span extends { t0_ms: number; t1_ms: number }>(span: Span, shift: number): Span {
  return { ...span, t0_ms: span.t0_ms + shift, t1_ms: span.t1_ms + shift };
}

function laterJolts({ boat, jumps, heel20 }: JoltRow, shift: number): JoltRow {
  return {
    boat,
    jumps: jumps.map((jump) => later(jump, shift)),
    heel20: heel20.map((heel) => ({ ...heel, t0_ms: heel.t0_ms + shift })),
  };
}
