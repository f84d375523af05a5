#include <swell>

// A square of water before the camera: what drifts out on one side comes back on the other. Metres.
uniform vec2 uCentre;
uniform float uSide;
uniform vec2 uDrift;
uniform vec2 uDownwind;
uniform float uLength;
uniform float uOpacity;

// Place in the square, and what sets a streak's speed and length; 0 to 1 each.
attribute vec3 streakSeed;

varying float vAlpha;

const float HALF_WIDTH_PX = 0.8;

void main() {
  float own = streakSeed.z;
  vec2 place = streakSeed.xy * uSide + uDrift * (0.75 + 0.5 * own);
  vec2 fromCentre = mod(place - uCentre + 0.5 * uSide, uSide) - 0.5 * uSide;
  // 0 at the head, 1 at the tail.
  float back = float(gl_VertexID / 2) / float(PIECES);
  place = uCentre + fromCentre - uDownwind * back * uLength * (0.6 + 0.8 * own);

  vec3 point = vec3(place.x, swellHeight(place), place.y);
  float side = gl_VertexID % 2 == 0 ? -1.0 : 1.0;
  gl_Position = lineEdge(point, vec3(uDownwind.x, 0.0, uDownwind.y), side, HALF_WIDTH_PX);

  float inSquare = 1.0 - smoothstep(0.32 * uSide, 0.5 * uSide, length(fromCentre));
  float pointed = min(1.0, min(6.0 * back, 2.0 * (1.0 - back)));
  // Seen from low down, far ones lie close together.
  float apart = min(1.0, 10.0 * cameraPosition.y / distance(cameraPosition, point));
  vAlpha = uOpacity * inSquare * pointed * apart;
}
