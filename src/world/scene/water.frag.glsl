#include <common>
#include <dithering_pars_fragment>
#include <sunglow>
#include <windlanes>
#include <catspaws>

uniform float uTime;
uniform vec2 uDown;
uniform float uChop;
uniform vec3 uZenith;
uniform vec3 uHorizon;
uniform vec3 uWater;
uniform vec3 uFogColor;
uniform float uFogNear;
uniform float uFogFar;

varying vec3 vWorld;

// How far the water's plane moves from this pixel to the next, right and up.
vec2 stepRight;
vec2 stepUp;

// Ripples seen from high above would make a herringbone of glints: 0 to 1, how much of them melts into a soft shine.
float fromAbove;

// The squared slopes of the ripples that are too far away to be drawn: they still make the water rough.
float unseenRoughness;

// Near enough to a sine of so many turns, for much less work.
float roughSine(float turns) {
  float x = 2.0 * fract(turns) - 1.0;
  return 4.0 * x * (1.0 - abs(x));
}

// One deep-water sine's slope. Its crests wander, as no wind draws them straight. It fades with distance, and at the
// latest where its waves are finer than the pixels: seen from low down that is much nearer, and they would shimmer.
vec2 ripple(vec2 point, float dist, float angle, float wavelength, float steepness) {
  float c = cos(angle);
  float s = sin(angle);
  vec2 heading = vec2(uDown.x * c - uDown.y * s, uDown.x * s + uDown.y * c);
  float k = PI2 / wavelength;
  float slope = PI2 * steepness;
  float fade = 1.0 - smoothstep(14.0 * wavelength, 60.0 * wavelength, dist);
  // Wandering crests crowd in places.
  float perPixel = 1.3 * k * max(abs(dot(stepRight, heading)), abs(dot(stepUp, heading)));
  fade *= 1.0 - smoothstep(0.5 * PI, PI, perPixel);
  fade *= 1.0 - 0.8 * fromAbove;
  unseenRoughness += 0.5 * slope * slope * (1.0 - fade * fade);
  if (fade == 0.0) return vec2(0.0);

  float along = k * dot(point, heading);
  float across = k * dot(point, vec2(-heading.y, heading.x));
  float bend = roughSine(0.037 * across + 0.046 * along + 0.8 * angle);
  float wander = 1.2 * bend + 0.8 * roughSine(0.065 * across - 0.053 * along - 0.48 * angle + 0.35 * bend);
  return heading * cos(along + wander - sqrt(9.81 * k) * uTime) * slope * fade;
}

vec3 surfaceNormal(vec2 point, float dist, float chop) {
  // Bending the plane slowly hides that the sines repeat.
  vec2 bent = point + 1.7 * vec2(sin(0.071 * point.y + 0.21 * uTime), sin(0.063 * point.x - 0.17 * uTime));
  unseenRoughness = 0.0;
  stepRight = dFdx(bent);
  stepUp = dFdy(bent);
  vec2 slope = ripple(bent, dist, 0.00, 5.30, 0.008)
             + ripple(bent, dist, 0.62, 3.10, 0.010)
             + ripple(bent, dist, -0.81, 2.00, 0.012)
             + ripple(bent, dist, 0.29, 1.25, 0.014)
             + ripple(bent, dist, -0.43, 0.81, 0.015)
             + ripple(bent, dist, 1.17, 0.52, 0.013)
             + ripple(bent, dist, -1.31, 0.37, 0.011);
  slope *= chop;
  unseenRoughness *= uChop * uChop;
  return normalize(vec3(-slope.x, 1.0, -slope.y));
}

void main() {
  // The 2D map looks straight down, from no height that would mean anything.
  vec3 toCamera = isOrthographic ? vec3(0.0, 1.0, 0.0) : cameraPosition - vWorld;
  float dist = length(toCamera);
  vec3 view = toCamera / dist;
  fromAbove = isOrthographic ? 0.0 : smoothstep(0.35, 0.75, view.y) * smoothstep(20.0, 80.0, dist);
  float gust = catsPaws(vWorld.xz, uDown);
  vec3 normal = surfaceNormal(vWorld.xz, dist, uChop * max(0.3, 1.0 + gust));

  vec3 bounced = reflect(-view, normal);
  bounced.y = max(bounced.y, 0.0);
  // Far out the eye meets the faces that lean toward it, and in them a higher sky.
  float rough = sqrt(unseenRoughness);
  vec3 sky = mix(uHorizon, uZenith, pow(clamp(bounced.y + 0.7 * rough * (1.0 - view.y), 0.0, 1.0), 0.45));

  vec3 body = uWater * (0.55 + 0.45 * clamp(3.0 * uSunDir.y, 0.0, 1.0));
  // Faces toward the sun are lighter, which keeps the waves readable in flat light.
  float facing = dot(normal.xz, normalize(uSunDir.xz + 1e-4));
  body += uWater * 0.35 * clamp(6.0 * facing, 0.0, 1.0);

  float fresnel = 0.03 + 0.97 * pow(1.0 - clamp(dot(normal, view), 0.0, 1.0), 5.0 * exp(-2.69 * rough))
                / (1.0 + 12.0 * rough * sqrt(rough));
  vec3 color = mix(body, sky, 0.85 * fresnel);

  if (isOrthographic) {
    color *= 1.0 + 0.18 * windLanes(vWorld.xz, uDown, length(dFdx(vWorld.xz)));
  } else {
    float toSun = max(dot(bounced, uSunDir), 0.0);
    // Unseen ripples spread the glitter: a mirrored ray turns by twice a face's slope.
    float sharp = 1.0 / (1.0 + 900.0 * 4.0 * unseenRoughness);
    float sunUp = smoothstep(-0.02, 0.06, uSunDir.y);
    float glint = 6.0 * sharp * (1.0 + 12.0 * fresnel * (1.0 - sharp));
    color += uSunColor * (glint * pow(toSun, 900.0 * sharp) + 0.25 * pow(toSun, 60.0)) * sunUp * (1.0 - 0.7 * fromAbove);
  }

  color = shadeGust(color, gust, 1.0 - view.y);

  // Far water takes on the sky behind it, glow and all: a plain fog colour would show as a line there.
  vec3 haze = addSunGlow(uFogColor, normalize(vec3(-view.x, 1e-4, -view.z)));
  gl_FragColor = vec4(mix(color, haze, smoothstep(uFogNear, uFogFar, dist)), 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <dithering_fragment>
}
