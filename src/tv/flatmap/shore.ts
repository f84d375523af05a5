/*
 * Turns the session's water outlines into one canvas path in scene metres, then paints the map's
 * ground with it. `readLakes` does the fetching and projecting once; `drawGround` only needs the
 * finished path and the view's present place and scale. A null path travels from one to the other
 * as the sign that no shore is known, and the whole map is then plain water.
 */
import type { Projector } from '#base/geo';
import type { Api } from '#session/api';
import { readSometime } from '#session/api/sometime';
import type { MapView } from './view';

const WATER = '#0d4359';
const LAND = '#1f4a45';
const SHORE = 'rgb(190 232 226 / 45%)';
/** Lighter water along the shore, in bands of so many metres. */
const SHALLOWS = { colour: 'rgb(96 190 196 / 13%)', metres: [24, 60, 110] };

type Ring = [lon: number, lat: number][];

interface WaterArea {
  features?: { geometry?: { type?: string; coordinates?: unknown } }[];
}

/** The lakes about the session, their islands cut out, in scene metres; null where the shore isn't known. */
export async function readLakes(api: Pick<Api, 'json'>, projector: Projector): Promise<Path2D | null> {
  const area = await readSometime<WaterArea>(api, '/water-area');
  const rings = (area?.features ?? []).flatMap(({ geometry }) => {
    if (geometry?.type === 'Polygon') return geometry.coordinates as Ring[];
    return geometry?.type === 'MultiPolygon' ? (geometry.coordinates as Ring[][]).flat() : [];
  });
  if (!rings.length) return null;
  const path = new Path2D();
  for (const ring of rings) {
    for (const [i, [lon, lat]] of ring.entries()) {
      const [x, z] = projector.toXZ(lat, lon);
      if (i) path.lineTo(x, z);
      else path.moveTo(x, z);
    }
    path.closePath();
  }
  return path;
}

export function drawGround(g: CanvasRenderingContext2D, view: MapView, lakes: Path2D | null): void {
  g.fillStyle = lakes ? LAND : WATER;
  g.fillRect(0, 0, view.width, view.height);
  if (!lakes) return;
  g.save();
  // Puts the scene's origin where the view shows it, so the path can stay in metres.
  g.translate(view.left(0), view.top(0));
  g.scale(view.scale, view.scale);
  g.fillStyle = WATER;
  g.fill(lakes, 'evenodd');
  g.save();
  g.clip(lakes, 'evenodd');
  g.strokeStyle = SHALLOWS.colour;
  for (const metres of SHALLOWS.metres) {
    // A stroke straddles the shore and the clip keeps its water half, so 48 wide paints 24 metres
    // of water. The bands overlap: the nearest 24 metres get three coats.
    g.lineWidth = 2 * metres;
    g.stroke(lakes);
  }
  // Ends the clip, which would cut off the landward half of the shore line.
  g.restore();
  g.strokeStyle = SHORE;
  // Two px at every zoom: at 0.5 px a metre this is 4 metres.
  g.lineWidth = 2 / view.scale;
  g.stroke(lakes);
  g.restore();
}
