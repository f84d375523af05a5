// Half-widths off the middle, hull lengths behind the boat.
varying vec2 vPlace;
varying float vStrength;

const vec3 COLOR = vec3(0.55, 0.25, 0.75);
const float OPACITY = 0.32;

// As much as the simulation takes off the wind there.
void main() {
  float along = smoothstep(0.0, WIDTH, vPlace.y) * pow(max(0.0, 1.0 - vPlace.y / HULLS), 1.3);
  float aside = exp(-vPlace.x * vPlace.x);
  gl_FragColor = vec4(COLOR, OPACITY * vStrength * along * aside);
  #include <colorspace_fragment>
}
