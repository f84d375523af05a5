#include <common>
#include <swell>

// The camera on the water, its bearing and half of its view, radians.
attribute vec4 wedgePlace;
attribute vec4 wedgePaint;

varying vec4 vPaint;
// From edge to edge, −1 to 1, and from the camera outward, 0 to 1.
varying vec2 vSight;

void main() {
  float bearing = wedgePlace.z + position.x * wedgePlace.w;
  vec2 place = wedgePlace.xy + position.y * SIGHT_M * vec2(sin(bearing), -cos(bearing));
  gl_Position = projectionMatrix * viewMatrix * vec4(place.x, swellHeight(place), place.y, 1.0);
  vPaint = wedgePaint;
  vSight = position.xy;
}
