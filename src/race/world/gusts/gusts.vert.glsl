#include <swell>

// The water's disc, whose very surface this is painted on.
uniform vec3 uWaterAt;

varying vec3 vWorld;

void main() {
  vWorld = position + uWaterAt;
  vWorld.y += swellHeight(vWorld.xz);
  gl_Position = projectionMatrix * viewMatrix * vec4(vWorld, 1.0);
}
