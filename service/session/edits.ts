/*
 * Turns the requests of editors into changes of a session's stored edits. Each write opens the
 * session for an editor first, then reads and checks the body, and only then changes the edits
 * inside `sessions.change`. Whether start and end are in order is checked within that change,
 * because a request may bring one of them while the other is already stored.
 */
import { flag, momentOrNull, oneOf, onlyFields, text } from '../fields';
import { Refusal } from '../http';
import { mayEdit } from '../reader';
import type { Call, Routes } from '../router';
import type { Sessions } from '../sessionstore/sessions';
import type { BoatEdit } from '../state';
import { boatRow } from './frame';
import { cutsOf } from './session';

const LONGEST_NAME = 60;
const roles = ['sailor', 'coach', 'committee', 'buoy', 'station'] as const;
const boatTypes = ['optimist', 'ilca', 'keelboat', 'motorboat', 'buoy'] as const;

/** What editors write about the boats of a session, and where its sailing starts and ends. */
export function editRoutes(sessions: Sessions): Routes {
  // Builds the handler for one end of the session's cut; null takes that end away.
  const cut = (field: 'sail_end_ms' | 'sail_start_ms') => async (call: Call) => {
    const session = await sessions.openForEditor(call);
    const body = await call.body();
    onlyFields(body, [field]);
    const at = momentOrNull(body, field);
    await sessions.change(session, (edits) => {
      edits[field] = at;
      // Runs after the assignment, so the new value is compared with the other end as stored.
      requireOrder({ from: edits.sail_start_ms, to: edits.sail_end_ms });
    });
    return { [field]: at };
  };

  return {
    'GET /sessions/:session/access': async (call) => {
      const { entry } = await sessions.open(call);
      return { can_edit: mayEdit(call.reader, entry) };
    },

    'PATCH /sessions/:session/boats/:boat': async (call) => {
      const session = await sessions.openForEditor(call);
      const boat = session.boats.find(({ id }) => id === call.params.boat);
      if (!boat) throw new Refusal(404, 'There is no such boat.');
      const change = boatEditOf(await call.body());
      await sessions.change(session, (edits) => {
        // Fields that the request leaves out keep their stored values, as `change` has no keys for
        // them.
        edits.boats[boat.id] = { ...edits.boats[boat.id], ...change };
        // `in` asks whether the field was sent, so a null counts as well. Other edits, such as a
        // new name, skip the check.
        if ('sail_end_ms' in change || 'sail_start_ms' in change) {
          requireOrder(cutsOf(session, edits, boat.recorded));
        }
      });
      // `session` and `boat` were worked out before the change, so the answer is built from a
      // session opened again.
      const after = await sessions.open(call);
      return boatRow(after, after.boats.find(({ id }) => id === boat.id)!);
    },

    'PUT /sessions/:session/sail-end': cut('sail_end_ms'),
    'PUT /sessions/:session/sail-start': cut('sail_start_ms'),
  };
}

function boatEditOf(body: Record<string, unknown>): BoatEdit {
  // One reader per field, called only for fields that were sent. The mapped type makes a new field
  // of `BoatEdit` a compile error until it has a reader here.
  const read: { [Field in keyof Required<BoatEdit>]: () => BoatEdit[Field] } = {
    // The length is checked before trimming, so spaces at the ends count towards the 60.
    display_name: () => text(body, 'display_name', LONGEST_NAME).trim(),
    role: () => oneOf(body, 'role', roles),
    boat_type: () => (body.boat_type === null ? null : oneOf(body, 'boat_type', boatTypes)),
    hidden: () => flag(body, 'hidden'),
    sail_end_ms: () => momentOrNull(body, 'sail_end_ms'),
    sail_start_ms: () => momentOrNull(body, 'sail_start_ms'),
  };
  // Has to come before the readers are called: an unknown field has none, and calling it would
  // throw a TypeError.
  onlyFields(body, Object.keys(read));
  const fields = Object.keys(body) as (keyof BoatEdit)[];
  if (!fields.length) throw new Refusal(422, 'There is nothing to change.');
  return Object.fromEntries(fields.map((field) => [field, read[field]()]));
}

/**
 * An end that is null is open and fits with anything; equal moments are refused.
 */
function requireOrder({ from, to }: { from: number | null; to: number | null }): void {
  if (from !== null && to !== null && from >= to) {
    throw new Refusal(422, 'Sailing has to start before it ends.');
  }
}
