// Gusts and lulls as a sailor sees them coming. The wind says where they are and how strong; the noise that drifts along
// with them tears their edges and draws them out downwind.

// Each patch's place, radius (m) and strength as a share of the wind: positive a gust, negative a lull.
uniform vec4 uPatches[MOST_PATCHES];
uniform int uPatchCount;
uniform float uPatchDrift;
uniform sampler2D uNoise;

const vec3 RUFFLED = vec3(0.0, 0.006, 0.018);

float noiseAt(vec2 air, vec2 size) {
  return 2.0 * texture2D(uNoise, air / size).r - 1.0;
}

// The shape that the wind itself gives its patches.
float strengthAt(vec2 point) {
  float sum = 0.0;
  for (int i = 0; i < MOST_PATCHES; i++) {
    if (i >= uPatchCount) break;
    vec4 patchHere = uPatches[i];
    vec2 off = point - patchHere.xy;
    float q = dot(off, off) / (patchHere.z * patchHere.z);
    if (q < 4.0) sum += patchHere.w * exp(-q * q);
  }
  return sum;
}

float catsPaws(vec2 point, vec2 down) {
  if (uPatchCount == 0) return 0.0;
  vec2 across = vec2(-down.y, down.x);
  vec2 air = vec2(dot(point, across), dot(point, down) - uPatchDrift);
  float wide = noiseAt(air, vec2(490.0, 1170.0));
  float narrow = noiseAt(air + 37.0, vec2(130.0, 340.0));
  float fine = noiseAt(air + 11.0, vec2(37.0, 110.0));
  vec2 torn = point + down * (50.0 * wide + 45.0 * narrow + 12.0 * fine) + across * (35.0 * wide - 12.0 * fine);
  return strengthAt(torn) * max(0.0, 1.0 + 0.55 * (narrow + fine));
}

// `low` is 1 for an eye at the water's level, which sees of a gust but a thin line, and 0 for one straight above.
vec3 shadeGust(vec3 water, float gust, float low) {
  if (gust < 0.0) return water * (1.0 - 0.7 * gust);
  return mix(water, RUFFLED, 0.9 * (1.0 - exp(-(2.2 + 1.6 * low * low) * gust)));
}
