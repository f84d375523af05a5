#include <common>
#include <swell>

// Both ends of a line; of a ring, its middle.
attribute vec4 strokePlace;
// Of a ring; 0 for a line.
attribute float strokeRadius;
attribute vec4 strokePaint;
// Half the width in px, and how much of the opacity is left at the far end.
attribute vec2 strokeLook;
// Metres of a dash with its gap, 0 for none, and what of the line lies before this piece.
attribute vec2 strokeDash;

varying vec4 vPaint;
varying float vDashes;
varying float vDistance;

// Closer than this to the camera the points of a line do not get denser, metres.
const float NEAREST = 10.0;

// The built-in one loses its digits far below zero.
float arsinh(float x) {
  return sign(x) * log(abs(x) + sqrt(x * x + 1.0));
}

// Metres from a line's start to one of its points: near the camera these are dense, as the waves are seen there.
float pointAlong(vec2 from, vec2 direction, float metres, float share) {
  vec2 toEye = cameraPosition.xz - from;
  float nearest = dot(toEye, direction);
  float off = max(NEAREST, length(vec2(dot(toEye, vec2(-direction.y, direction.x)), cameraPosition.y)));
  float first = arsinh(-nearest / off);
  float last = arsinh((metres - nearest) / off);
  return clamp(nearest + off * sinh(mix(first, last, share)), 0.0, metres);
}

void main() {
  float share = float(gl_VertexID / 2) / float(PIECES);
  float metres;
  float along;
  vec2 place = strokePlace.xy;
  vec2 direction;
  if (strokeRadius > 0.0) {
    float angle = share * PI2;
    direction = vec2(-sin(angle), cos(angle));
    place += strokeRadius * vec2(cos(angle), sin(angle));
    metres = strokeRadius * PI2;
    along = strokeRadius * angle;
  } else {
    vec2 run = strokePlace.zw - place;
    metres = max(length(run), 1e-3);
    direction = run / metres;
    along = pointAlong(place, direction, metres, share);
    place += along * direction;
  }

  vec3 point = vec3(place.x, swellHeight(place), place.y);
  float side = gl_VertexID % 2 == 0 ? -1.0 : 1.0;
  gl_Position = lineEdge(point, vec3(direction.x, 0.0, direction.y), side, strokeLook.x);

  vPaint = strokePaint;
  vPaint.a *= mix(1.0, strokeLook.y, along / metres);
  vDashes = strokeDash.x > 0.0 ? (strokeDash.y + along) / strokeDash.x : -1.0;
  vDistance = isOrthographic ? 0.0 : distance(cameraPosition, point);
}
