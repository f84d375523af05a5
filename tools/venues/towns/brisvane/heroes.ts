/*
 * Builds the town's landmarks, some through shared helpers and the rest from simple solids. A
 * model is drawn round its own origin through heroFrame, while `at`, the blocks and the solid
 * rings use the town's metres. Size and bearing are therefore given twice for some landmarks, and
 * both must change together.
 */
import { heroFrame, Model } from '../../model';
import type { Hero } from '../../pack';
import { box, circle, frame, type Point, path, rectangle } from '../../plane';
import { churchSight, marinaSight, moleSight } from '../../sights';
import type { Building } from '../../town';

/**
 * Both moles are listed from the shore outward. Their ends, (100, 270) and (110, 150), leave an
 * entrance about 120 metres wide.
 */
const NORTH_MOLE = path('400 570, 260 570, 150 500, 100 380, 100 270');
const SOUTH_MOLE = path('410 -50, 260 0, 150 80, 110 150');
const [WHITE, RED, GREEN, SLATE] = ['#f1efe8', '#a33227', '#2f7a4a', '#58605a'];

/**
 * The marina's x of 489 is one metre off the quay cut at x 490 in STROKES, and its bearing of 270
 * faces west over the basin.
 */
export function brisvaneHeroes(): Hero[] {
  return [
    moleSight({ id: 'north-mole', name: 'North Mole' }, NORTH_MOLE, [GREEN, WHITE]),
    moleSight({ id: 'south-mole', name: 'South Mole' }, SOUTH_MOLE, [RED, WHITE]),
    marinaSight({ id: 'marina', name: 'Marina' }, [489, 290], 270, { pontoons: 4, length: 90 }),
    churchSight({ id: 'harbour-church', name: 'Harbour Church' }, [830, 165], 95, {
      nave: { w: 14, d: 30, h: 11, rise: 9 },
      tower: { w: 8, v: -18, h: 27, spire: 24 },
      wall: WHITE,
      tile: '#8c4a38',
      spire: '#7fa893',
    }),
    clubhouse(),
    windmill(),
    bathingPier(),
    dayMark(),
  ];
}

/** The sailing club: white boards, a tower to watch the races from and the mast that signals them. */
function clubhouse(): Hero {
  const at: Point = [470, 45];
  const model = new Model();
  const local = heroFrame(300);
  const windows = { colour: '#33424f', w: 1.3, h: 1.7, every: 2.8, sills: [2.8, 5.9] };
  const house = { foot: -1, wall: WHITE, tile: SLATE, openings: windows } as const;
  model.house(local, [-16, -7, 16, 7], { ...house, top: 8, rise: 5, roof: 'hipped' });
  // The walls end at 14, just above the main roof's ridge at 8 + 5 = 13.
  model.house(local, [-4, 3, 4, 11], { ...house, top: 14, rise: 5, roof: 'pyramidal' });
  model.block(local.ring(box(-16, 7, 16, 12)), 3.2, 3.6, WHITE, SLATE);
  // Six posts, from -15.5 to 15.5. The limit of 16 keeps rounding from dropping the last, and
  // their tops at 3.4 end inside the porch roof.
  for (let u = -15.5; u < 16; u += 6.2)
    model.bar([...local.point(u, 11.7), 0], [...local.point(u, 11.7), 3.4], 0.3, WHITE);
  const mast = local.point(22, 12);
  model.bar([...mast, 0], [...mast, 19], 0.35, WHITE);
  model.bar([...local.point(18, 12), 13], [...local.point(26, 12), 13], 0.22, WHITE);
  const flags = ['#2e6fb8', '#ffd23f', RED];
  // Three flags fill the yard, which ends at 26; a fourth would start at 18.4 + 3 * 2.6 = 26.2.
  flags.forEach((colour, k) => {
    model.block(local.ring(box(18.4 + k * 2.6, 12, 20 + k * 2.6, 12.1)), 10.6, 12.2, colour);
  });
  // The same 32 by 14 outline as the main house above, but in the town's metres; the tower and the
  // porch are left out.
  const ring = frame(at, 300).ring(rectangle(32, 14));
  const block: Building = {
    kind: 'ordinary',
    h: 8,
    roof: 'hipped',
    rh: 5,
    wall: WHITE,
    top: SLATE,
    rings: [ring],
  };
  return { id: 'sailing-club', name: 'Sailing Club', at, model, blocks: [block], lod: 5000, onHill: true };
}

/** On the ridge north of the town, its sails to the sea. */
function windmill(): Hero {
  const at: Point = [420, 1120];
  const model = new Model();
  const local = heroFrame(250);
  model.turned([0, 0], 8, [
    [5.6, -2, '#8f5a34'],
    [3.6, 13, SLATE],
    [4, 13.4],
    [0, 17.5],
  ]);
  // Five metres out, the sails just clear the body: the lowest tip hangs at about 4 metres, where
  // the wall's radius is 4.8.
  const hub = local.point(0, 5);
  model.bar([...local.point(0, 0), 14], [...hub, 14.4], 0.7, SLATE);
  for (let k = 0; k < 4; k++) {
    const turn = ((k * 90 + 25) * Math.PI) / 180;
    // `r` runs out along a sail and `aside` square to it, all in one upright plane through the
    // hub. For the first sail, at 25 degrees, r 11.5 gives u 4.9 and a height of 24.8.
    const along = (r: number, aside = 0): [number, number, number] => [
      ...local.point(r * Math.sin(turn) + aside * Math.cos(turn), 5),
      14.4 + r * Math.cos(turn) - aside * Math.sin(turn),
    ];
    model.bar(along(0), along(11.5), 0.35, WHITE);
    for (const back of [false, true]) {
      const cloth = [along(2.5), along(11), along(11, 1.9), along(2.5, 1.9)] as const;
      // The second pass reverses the corners so that the cloth also faces backwards. It reverses a
      // copy, because reverse works in place.
      model.facet('#e6dcc0', ...(back ? [...cloth].reverse() : cloth));
    }
  }
  // The radius of 4.6 is the mean of the body's 5.6 at the foot and 3.6 at the top.
  const block: Building = {
    kind: 'ordinary',
    h: 13,
    roof: 'cone',
    rh: 4,
    wall: '#8f5a34',
    top: SLATE,
    rings: [circle(4.6, 8, ...at)],
  };
  return { id: 'windmill', name: 'Windmill', at, model, blocks: [block], lod: 6000, onHill: true };
}

/** A long wooden pier over the beach's shallows, with a tea house at its end. */
function bathingPier(): Hero {
  const at: Point = [150, -290];
  const [bearing, length] = [285, 190];
  const model = new Model();
  const local = heroFrame(bearing);
  const wood = '#a08a6c';
  // Starts 40 metres behind `at`, so that the deck reaches well up the beach.
  model.block(local.ring(box(-2, -40, 2, length)), 2.6, 3, wood);
  for (let v = 0; v <= length; v += 9)
    for (const u of [-1.7, 1.7])
      model.bar([...local.point(u, v), -1.5], [...local.point(u, v), 4], 0.35, wood);
  const house = local.ring(circle(9, 8, 0, length + 7));
  // Its top is level with the deck at 3, and it leaves a walk 3 metres wide round the tea house.
  model.block(local.ring(circle(12, 8, 0, length + 7)), 2.4, 3, wood);
  model.walls(house, 3, 7, WHITE, { colour: '#4a6a7a', w: 1.4, h: 2, every: 2.3, sills: [1] });
  model.spire(house, 7, 5, '#3f7f8a', 1.5);
  const world = frame(at, bearing);
  // Half a metre wider than the deck and platform, and without the 40 metres on the landward side.
  const solid = [world.ring(box(-2.5, 0, 2.5, length)), world.ring(circle(12.5, 8, 0, length + 7))];
  return { id: 'bathing-pier', name: 'Bathing Pier', at, model, blocks: [], lod: 5000, solid };
}

/** The white pyramid on the skerry that shows the way in by day. */
function dayMark(): Hero {
  const model = new Model();
  // The foot goes down to -3, so that uneven rock leaves no gap under it.
  model.turned([0, 0], 4, [
    [3.6, -3, WHITE],
    [2.2, 5, RED],
    [1.5, 8.5, WHITE],
    [0, 13],
  ]);
  return { id: 'day-mark', name: 'Day Mark', at: [-1360, 1260], model, blocks: [], lod: 5000, onHill: true };
}
