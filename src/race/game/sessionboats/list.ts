/*
 * Makes one button for each boat, the player's first and then the fleet in its own order, and
 * keeps the elements that change. `write` goes through the kept rows and sets their texts; the
 * rows themselves are not made again, so a fleet that changed would need a new list.
 */
import { make, setText } from '#base/elements';
import { t } from '#texts/strings';
import { type Boats, ME } from './boats';
import { degrees, speed } from './values';
import { dotOf, factsOf, nameOf, type View, type Ways } from './view';

/** The player and everybody who sails with the recording. */
export class BoatList implements View {
  readonly element = make('div', { className: 'list' }, make('h2', { textContent: t('blTitle') }));
  private readonly rows: { id: string; status: HTMLElement; speed: HTMLElement; way: HTMLElement }[];

  constructor(
    private readonly boats: Boats,
    ways: Ways,
  ) {
    this.rows = [ME, ...boats.fleet.map(({ id }) => id)].map((id) => {
      // This `speed` is an element and hides the imported function inside the callback; `write`
      // below calls the import.
      const [status, speed, way] = [make('span'), make('b'), make('small')];
      const facts = factsOf(boats, id).map((fact) => `${fact} · `);
      const row = make(
        'button',
        { type: 'button', className: id === ME ? 'row me' : 'row', onclick: () => ways.toCard(id) },
        dotOf(boats, id),
        make('span', {}, make('b', { textContent: nameOf(boats, id) }), make('small', {}, ...facts, status)),
        make('span', { className: 'now' }, speed, way),
      );
      this.element.append(row);
      return { id, status, speed, way };
    });
  }

  write(): void {
    const { boats } = this;
    for (const row of this.rows) {
      const pose = row.id === ME ? null : boats.pose(row.id);
      const isHere = row.id === ME || pose !== null;
      const { v, hdg } = boats.race.me.st;
      // Without a pose, speed and heading fall back to the player's. That is right for the
      // player's own row; for a recorded boat without data, `isHere` blanks them below, so that
      // test must stay.
      const { value, unit } = speed(pose ? pose.sog : v);
      const heading = degrees(pose ? pose.hdg : hdg);
      const apart = pose ? ` · ${t('cdApartShort', { m: boats.apart(pose) })}` : '';
      setText(row.status, t(isHere ? 'cdOnWater' : 'cdNoData'));
      setText(row.speed, isHere ? `${value} ${unit}` : '');
      setText(row.way, isHere ? heading + apart : '');
    }
  }
}
