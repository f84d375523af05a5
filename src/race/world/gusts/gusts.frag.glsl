uniform float uTime;
uniform vec2 uDown;
// How far from the camera they are painted.
uniform float uReach;
// Each patch's place, radius and strength: positive a gust, negative a lull.
uniform vec4 uPatches[MOST_PATCHES];
uniform int uCount;

varying vec3 vWorld;

const vec3 GUST = vec3(0.0, 0.02, 0.05);
const vec3 LULL = vec3(0.7, 0.84, 0.93);
// A gust darkens the water, but leaves its waves and glitter to be seen.
const float DARKEST = 0.72;
const float DARKNESS = 0.6;

// The shape that the wind itself gives its patches.
float strengthAt(vec2 point) {
  float sum = 0.0;
  for (int i = 0; i < MOST_PATCHES; i++) {
    if (i >= uCount) break;
    vec2 off = point - uPatches[i].xy;
    float q = dot(off, off) / (uPatches[i].z * uPatches[i].z);
    sum += uPatches[i].w * exp(-q * q);
  }
  return sum;
}

void main() {
  vec3 fromCamera = vWorld - cameraPosition;
  float fade = 1.0 - smoothstep(0.47 * uReach, uReach, length(fromCamera.xz) + cameraPosition.y);
  if (fade <= 0.0) discard;
  float strength = strengthAt(vWorld.xz);
  float gust = smoothstep(0.03, 0.22, strength);
  float lull = smoothstep(0.02, 0.2, -strength);

  // Ripples, and streaks along the wind, stand out where the water is seen at a low angle.
  float grazing = smoothstep(0.15, 0.75, 1.0 - abs(normalize(fromCamera).y));
  float along = dot(vWorld.xz, uDown);
  float across = dot(vWorld.xz, vec2(-uDown.y, uDown.x));
  float ripples = 0.5 + 0.5 * sin(1.3 * along - 4.0 * uTime + 3.0 * sin(0.21 * across)) * sin(0.9 * across + 0.17 * along);
  float lane = sin(1.9 * across + 2.2 * sin(0.045 * along));
  float dash = 0.5 + 0.5 * sin(0.11 * along - 2.6 * uTime + 0.37 * across);
  float streak = smoothstep(0.86 - 0.18 * grazing, 1.0, lane) * smoothstep(0.25, 0.75, dash);

  float dark = DARKNESS * gust * ((0.45 + 0.35 * ripples) * (1.0 + 0.7 * grazing) + streak * (0.35 + 0.45 * grazing));
  vec4 color = gust > lull ? vec4(GUST, min(DARKEST, dark)) : vec4(LULL, 0.24 * lull);
  color.a *= fade;
  if (color.a < 0.01) discard;
  gl_FragColor = color;
  #include <colorspace_fragment>
}
