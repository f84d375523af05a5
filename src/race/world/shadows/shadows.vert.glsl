// The geometry's `position` is in units of the cone's length and of its half-width there; `uHull` is a hull's metres.
uniform float uHull;
uniform float uWaterY;

// Where the boat is, the way its used air goes (radians) and how strong it is.
attribute vec4 cone;

varying vec2 vPlace;
varying float vStrength;

void main() {
  float along = position.z * HULLS * uHull;
  float aside = position.x * MARGIN * (WIDTH * uHull + WIDENS * along);
  vPlace = vec2(position.x * MARGIN, position.z * HULLS);
  vStrength = cone.w;
  vec2 axis = vec2(sin(cone.z), -cos(cone.z));
  vec2 place = cone.xy + axis * along + vec2(-axis.y, axis.x) * aside;
  gl_Position = projectionMatrix * viewMatrix * vec4(place.x, uWaterY, place.y, 1.0);
}
