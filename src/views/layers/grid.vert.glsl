#include <swell>

// The water's disc, whose very surface this is painted on.
uniform vec3 uWaterAt;

varying vec2 vPoint;

void main() {
  vec3 world = position + uWaterAt;
  vPoint = world.xz;
  world.y += swellHeight(vPoint);
  gl_Position = projectionMatrix * viewMatrix * vec4(world, 1.0);
}
