#include <swell>

uniform vec2 uMiddle;
uniform vec2 uDownwind;
uniform float uLength;

void main() {
  vec2 across = vec2(-uDownwind.y, uDownwind.x);
  vec2 place = uMiddle + uLength * (position.x * across + position.z * uDownwind);
  gl_Position = projectionMatrix * viewMatrix * vec4(place.x, swellHeight(place), place.y, 1.0);
}
