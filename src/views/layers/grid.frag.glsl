// Where the rungs are counted from, and the unit vector into the wind.
uniform vec2 uOrigin;
uniform vec2 uToWind;
// Metres between rungs.
uniform float uSpacing;
// The part of the water that has a grid.
uniform vec2 uCentre;
uniform float uRadius;

varying vec2 vPoint;

const float OPACITY = 0.8;

// Lines at every whole number: `width` px wide, and none where they would run into one another.
float lines(float count, float width) {
  float perPixel = max(length(vec2(dFdx(count), dFdy(count))), 1e-5);
  float off = abs(fract(count - 0.5) - 0.5) / perPixel;
  float line = 1.0 - smoothstep(0.5 * width, 0.5 * width + 1.0, off);
  return line * (1.0 - smoothstep(0.16, 0.3, perPixel));
}

void main() {
  vec2 fromOrigin = vPoint - uOrigin;
  float rungs = dot(fromOrigin, uToWind) / uSpacing;
  float lanes = dot(fromOrigin, vec2(-uToWind.y, uToWind.x)) / (4.0 * uSpacing);
  float alpha = max(0.45 * lines(rungs, 1.2), max(0.62 * lines(0.25 * rungs, 1.8), 0.2 * lines(lanes, 1.0)));
  alpha *= OPACITY * (1.0 - smoothstep(0.45 * uRadius, uRadius, distance(vPoint, uCentre)));
  if (alpha < 0.01) discard;
  gl_FragColor = vec4(vec3(1.0), alpha);
}
