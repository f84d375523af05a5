// The water's height, the same sum as swellHeight in swell.ts: change both together.
uniform float uTime;
uniform vec2 uDown;
uniform float uSwell;

float swellHeight(vec2 point) {
  vec2 along = uDown;
  vec2 aslant = normalize(along + 0.45 * vec2(-along.y, along.x));
  return uSwell * (0.6 * sin(0.55 * dot(point, along) - 2.2 * uTime)
                 + 0.4 * sin(0.83 * dot(point, aslant) - 2.9 * uTime));
}
