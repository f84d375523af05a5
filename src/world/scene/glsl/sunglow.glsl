// The light that the sun spreads over the sky, strongest at the horizon below it.
uniform vec3 uSunDir;
uniform vec3 uSunColor;
uniform vec3 uGlow;

vec3 addSunGlow(vec3 sky, vec3 direction) {
  float sameSide = max(0.0, dot(normalize(direction.xz + 1e-5), normalize(uSunDir.xz + 1e-5)));
  float nearHorizon = (1.0 - smoothstep(0.0, 0.35, direction.y)) * smoothstep(-0.3, 0.0, direction.y);
  vec3 glowing = mix(sky, uGlow, sameSide * sameSide * sameSide * nearHorizon);

  float toSun = max(dot(direction, uSunDir), 0.0);
  float sunUp = smoothstep(-0.08, 0.02, uSunDir.y);
  return glowing + uSunColor * (0.18 * pow(toSun, 6.0) + 0.35 * pow(toSun, 48.0)) * sunUp;
}
