varying vec4 vPaint;
varying vec2 vSight;

const float FILL = 0.5;
const float RIM = 0.7;
// Pixels from the rim in which it is full, and gone.
const float INNER = 0.7;
const float OUTER = 1.9;

void main() {
  vec2 perPixel = max(fwidth(vSight), 1e-5);
  vec2 toRim = vec2(1.0 - abs(vSight.x), 1.0 - vSight.y) / perPixel;
  float rim = 1.0 - smoothstep(INNER, OUTER, min(toRim.x, toRim.y));
  float fill = pow(clamp(1.0 - vSight.y, 0.0, 1.0), 1.4);
  gl_FragColor = vec4(vPaint.rgb, vPaint.a * max(FILL * fill, RIM * rim));
  #include <colorspace_fragment>
}
