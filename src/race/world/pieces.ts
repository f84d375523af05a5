/*
 * Builds a race's pieces from a table of named makers, then moves and releases them as one. The
 * constructor keeps what the makers return, `frame` runs the kept ones in table order, and `drop`
 * is the way out both for a piece that fails and for the final `dispose`. Errors are caught around
 * each single call, so one piece's failure does not stop the loop over the others.
 */
import type { Race } from '#race/sim/race';
import { makeBilge } from './bilge/component';
import { makeBoards } from './boards/component';
import { makeBubbles } from './bubbles/component';
import { makeCrews } from './crews/component';
import { makeGusts } from './gusts';
import { makeMarks } from './marks/component';
import { makeNoGo } from './nogo/component';
import { makePhone } from './phonemesh/component';
import type { MakePiece, Piece, Stage } from './piece';
import { makeRigs } from './rigs';
import { makeShadows } from './shadows/component';
import { makeSpinnakers } from './spinnakers/component';
import { makeSpray } from './spray/component';
import { makeSwimmers } from './swimmers/component';
import { makeTelltales } from './telltales/component';
import { makeWaterLayers } from './waterlayers';

/** Everything that a race shows beside its boats, in the order in which it moves. A new piece is a folder and a row. */
const TABLE: Readonly<Record<string, MakePiece>> = {
  'water layers': makeWaterLayers,
  gusts: makeGusts,
  rigs: makeRigs,
  spinnakers: makeSpinnakers,
  telltales: makeTelltales,
  phone: makePhone,
  'no-go': makeNoGo,
  shadows: makeShadows,
  spray: makeSpray,
  boards: makeBoards,
  crews: makeCrews,
  bilge: makeBilge,
  swimmers: makeSwimmers,
  marks: makeMarks,
  bubbles: makeBubbles,
};

/** The pieces of one race. One's trouble is told once and leaves the others working. */
export class Pieces {
  private readonly made: { name: string; piece: Piece }[] = [];

  constructor(stage: Stage, table = TABLE) {
    for (const [name, make] of Object.entries(table)) {
      try {
        const piece = make(stage);
        if (piece) this.made.push({ name, piece });
      } catch (error) {
        console.warn(name, error);
      }
    }
  }

  frame(race: Race, dt: number): void {
    for (let i = 0; i < this.made.length; i++) {
      try {
        this.made[i]!.piece.frame(race, dt);
      } catch (error) {
        console.warn(this.made[i]!.name, error);
        // The next piece slides into the freed index, so `i` steps back: if the second of three
        // fails, `i` goes from 1 to 0 and up to 1 again, where the third now stands.
        this.drop(i--);
      }
    }
  }

  dispose(): void {
    while (this.made.length) this.drop(0);
  }

  private drop(index: number): void {
    // The entry leaves the list before its piece is released, so a `dispose` that throws is not
    // tried again and the loop that empties the list still ends.
    const [{ name, piece }] = this.made.splice(index, 1) as [{ name: string; piece: Piece }];
    try {
      piece.dispose();
    } catch (error) {
      console.warn(name, error);
    }
  }
}
