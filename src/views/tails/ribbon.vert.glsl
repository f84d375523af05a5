uniform sampler2D uSlots;
uniform sampler2D uAccuracy;
// Boats side by side in a slot, slots side by side in a row of texels, slots in all.
uniform ivec3 uGrid;
// Seconds since slot 0.
uniform float uNow;
// Degrees that the wind blows from; negative for none.
uniform float uTwd;

// One boat each: its place now, its row, and whether the line ends at that place.
attribute vec4 boatPlace;
// First and last slot, and how far the line goes beyond the last, 0 to 1.
attribute vec3 boatRange;
// Colour and opacity.
attribute vec4 boatPaint;
// Half width at the eye, metres, what each metre of distance adds, and the fade's length in seconds.
attribute vec3 boatWidth;
// Start and step of the accuracy's slices, seconds.
attribute vec2 boatSlices;

varying vec4 vPaint;
varying float vKnown;
varying float vAge;
varying float vSpeed;
varying float vTack;
flat varying float vAccuracy;
varying float vDistance;

// Height over the water.
const float LIFT = 0.05;
const float LIFT_PER_METRE = 0.0012;
// Metres in two seconds below which a boat stands still.
const float STANDING = 0.05;

vec4 slotAt(int slot) {
  int i = clamp(slot, 0, uGrid.z - 1);
  return texelFetch(uSlots, ivec2((i % uGrid.y) * uGrid.x + int(boatPlace.z), i / uGrid.y), 0);
}

vec2 curve(vec2 a, vec2 b, vec2 c, vec2 d, float f) {
  return b + 0.5 * f * (c - a + f * (2.0 * a - 5.0 * b + 4.0 * c - d + f * (3.0 * (b - c) + d - a)));
}

vec2 curveDirection(vec2 a, vec2 b, vec2 c, vec2 d, float f) {
  return c - a + f * (2.0 * (2.0 * a - 5.0 * b + 4.0 * c - d) + f * 3.0 * (3.0 * (b - c) + d - a));
}

// Points count back from the boat: the place now, then FINE points a second, then one.
void findPoint(int point, out int slot, out float fraction) {
  int first = int(boatRange.x);
  int last = int(boatRange.y);
  int fineFrom = max(first, last - FINE_SECONDS);
  int newest = last * FINE + int(boatRange.z * float(FINE));
  int oldestFine = fineFrom * FINE;
  int fine = newest + 1 - point;
  if (point == 0) {
    slot = last;
    fraction = boatRange.z;
  } else if (fine >= oldestFine) {
    slot = fine / FINE;
    fraction = float(fine - slot * FINE) / float(FINE);
  } else {
    slot = max(first, fineFrom + fine - oldestFine);
    fraction = 0.0;
  }
}

float accuracyAt(float seconds) {
  if (boatSlices.y <= 0.0) return -1.0;
  int slice = int(floor((seconds - boatSlices.x) / boatSlices.y)) + 1;
  if (slice < 0 || slice >= textureSize(uAccuracy, 0).x) return -1.0;
  return texelFetch(uAccuracy, ivec2(slice, int(boatPlace.z)), 0).r;
}

float tackOf(float heading) {
  if (heading < 0.0 || uTwd < 0.0) return 0.0;
  return mod(uTwd - heading + 540.0, 360.0) >= 180.0 ? 1.0 : -1.0;
}

void main() {
  int point = gl_VertexID / 2;
  int slot;
  float fraction;
  findPoint(point, slot, fraction);

  vec4 here = slotAt(slot);
  vec4 next = slotAt(slot + 1);
  vec4 before = slotAt(slot - 1);
  vec4 after = slotAt(slot + 2);
  vKnown = here.z > 0.0 && (fraction == 0.0 || next.z > 0.0) ? 1.0 : 0.0;
  if (next.z == 0.0) next = here;
  if (before.z == 0.0) before = here;
  if (after.z == 0.0) after = next;

  vec2 place = point == 0 && boatPlace.w > 0.0
    ? boatPlace.xy
    : curve(before.xy, here.xy, next.xy, after.xy, fraction);
  vec2 direction = curveDirection(before.xy, here.xy, next.xy, after.xy, fraction);
  if (length(direction) < STANDING) {
    float heading = radians(max(here.w, 0.0));
    direction = vec2(sin(heading), -cos(heading));
  }
  vec2 side = normalize(vec2(-direction.y, direction.x)) * (gl_VertexID % 2 == 0 ? 1.0 : -1.0);

  vDistance = distance(cameraPosition, vec3(place.x, 0.0, place.y));
  place += side * (boatWidth.x + boatWidth.y * vDistance);
  float height = waterHeight(place) + LIFT + LIFT_PER_METRE * vDistance;
  gl_Position = projectionMatrix * viewMatrix * vec4(place.x, height, place.y, 1.0);

  float seconds = float(slot) + fraction;
  vPaint = boatPaint;
  vAge = clamp((uNow - seconds) / max(1.0, boatWidth.z), 0.0, 1.0);
  vSpeed = mix(here.z, next.z, fraction) - 1.0;
  vTack = tackOf(here.w);
  vAccuracy = accuracyAt(seconds);
}
