#include <swell>

varying vec2 vPoint;

void main() {
  vec4 world = modelMatrix * vec4(position, 1.0);
  vPoint = world.xz;
  world.y += swellHeight(vPoint);
  gl_Position = projectionMatrix * viewMatrix * world;
}
