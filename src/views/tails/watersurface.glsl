#include <common>
#include <swell>

// The water as it is drawn: between the vertices of its disc, which stand far apart in the distance, it is flat and
// may be well above or below the swell. What lies on it must follow that.

// The disc's centre.
uniform vec3 uWaterAt;

vec2 discVertex(float ring, float sector) {
  float radius = RING_STEP * (pow(RING_GROWTH, ring) - 1.0) / (RING_GROWTH - 1.0);
  float angle = sector * PI2 / SECTORS;
  return uWaterAt.xz + radius * vec2(cos(angle), sin(angle));
}

float cross2(vec2 a, vec2 b) {
  return a.x * b.y - a.y * b.x;
}

float waterHeight(vec2 point) {
  vec2 fromCentre = point - uWaterAt.xz;
  float halfSector = PI / SECTORS;
  float sector = floor(atan(fromCentre.y, fromCentre.x) / (2.0 * halfSector));
  // Rings are polygons: this is the radius of their corners.
  float middle = (2.0 * sector + 1.0) * halfSector;
  float radius = dot(fromCentre, vec2(cos(middle), sin(middle))) / cos(halfSector);
  float ring = floor(log(1.0 + radius * (RING_GROWTH - 1.0) / RING_STEP) / log(RING_GROWTH));

  // Two triangles meet along the diagonal from b to c.
  vec2 b = discVertex(ring, sector + 1.0);
  vec2 c = discVertex(ring + 1.0, sector);
  vec2 inner = discVertex(ring, sector);
  vec2 diagonal = c - b;
  bool isInner = ring > 0.0 && cross2(diagonal, point - b) * cross2(diagonal, inner - b) > 0.0;
  vec2 a = isInner ? inner : discVertex(ring + 1.0, sector + 1.0);

  float whole = cross2(diagonal, a - b);
  float toA = cross2(diagonal, point - b) / whole;
  float toC = cross2(point - b, a - b) / whole;
  return mix(swellHeight(b), swellHeight(c), toC) + toA * (swellHeight(a) - swellHeight(b));
}
