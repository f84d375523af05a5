#include <common>
#include <dithering_pars_fragment>
#include <sunglow>

uniform vec3 uZenith;
uniform vec3 uHorizon;
uniform vec3 uGround;

varying vec3 vDirection;

void main() {
  vec3 direction = normalize(vDirection);
  float height = direction.y;
  vec3 color = height >= 0.0
    ? mix(uHorizon, uZenith, pow(height, 0.42))
    : mix(uHorizon, uGround, clamp(-6.0 * height, 0.0, 1.0));

  color = addSunGlow(color, direction);

  float toSun = max(dot(direction, uSunDir), 0.0);
  float sunUp = smoothstep(-0.08, 0.02, uSunDir.y);
  color = mix(color, 1.6 * uSunColor + 0.4, smoothstep(0.99955, 0.99975, toSun) * sunUp);

  gl_FragColor = vec4(color, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <dithering_fragment>
}
