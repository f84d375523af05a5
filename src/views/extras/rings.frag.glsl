// Scene metres.
uniform vec3 uCentre;

varying vec2 vPoint;

// A ring is opaque up to the first and gone from the second on, in pixels from its line.
const float INNER = 0.8;
const float OUTER = 1.9;
const float FINEST = 0.02;

void main() {
  float fromBoat = distance(vPoint, uCentre.xz);
  float perPixel = max(fwidth(fromBoat), FINEST);
  float cover = 0.0;
  for (int i = 0; i < RINGS; i++) {
    float offRing = abs(fromBoat - RADII[i]);
    cover = max(cover, 1.0 - smoothstep(INNER * perPixel, OUTER * perPixel, offRing));
  }
  if (cover < 0.01) discard;
  gl_FragColor = vec4(vec3(1.0), OPACITY * cover);
}
