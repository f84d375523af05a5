/*
 * Multiplies a session's boats by rewriting the site's own answers on their way to the page. Three
 * routes cover the boat list, the track points and the board; they share one helper for ids, as a
 * copy must have the same id in all three. Callers set this up before they open the page.
 */
import type { Page, Route } from 'playwright-core';

/** The sample session's boats again and again, side by side, until there are enough. */
export async function crowd(page: Page, count: number): Promise<void> {
  type Row = { boat_id: string };
  type Point = [number, number, number, ...unknown[]];
  // Copy 0 keeps the plain id, so an address that names a boat still finds it: `a` gives `a`,
  // `a-1`, `a-2` and `a-3`.
  const copies = (id: string) => Array.from({ length: 4 }, (_, copy) => (copy ? `${id}-${copy}` : id));
  const rewrite = async <Answer extends object>(route: Route, change: (answer: Answer) => Answer) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: change(await response.json()) });
  };

  await page.route('**/trakai-race/boats', (route) =>
    rewrite<{ boats: Row[] }>(route, (answer) => {
      const boats = answer.boats.flatMap((row) =>
        copies(row.boat_id).map((boat_id) => ({ ...row, boat_id })),
      );
      // With four copies a boat, a count of 40 takes at least ten originals. The other two answers
      // aren't cut.
      return { ...answer, boats: boats.slice(0, count) };
    }),
  );
  await page.route('**/trakai-race/window?*', (route) =>
    rewrite<{ boats: Record<string, Point[]> }>(route, (answer) => {
      // Each copy lies 0.0001 degrees further north and east, about 11 m in latitude; times stay
      // as they are.
      const beside = (points: Point[], copy: number) =>
        points.map(([t, lon, lat, ...rest]) => [t, lon + copy * 1e-4, lat + copy * 1e-4, ...rest] as Point);
      const boats = Object.entries(answer.boats).flatMap(([id, points]) =>
        copies(id).map((name, copy) => [name, beside(points, copy)]),
      );
      return { ...answer, boats: Object.fromEntries(boats) };
    }),
  );
  await page.route('**/trakai-race/board?*', (route) =>
    rewrite<{ board: { boats: Row[] } }>(route, ({ board, ...answer }) => {
      const boats = board.boats.flatMap((row) => copies(row.boat_id).map((boat_id) => ({ ...row, boat_id })));
      return { ...answer, board: { ...board, boats } };
    }),
  );
}
