varying vec4 vPaint;
varying float vDashes;
varying float vDistance;
varying float vAcross;
varying float vHalfWidth;

// How much of a dash and its gap is dash.
const float FILLED = 0.55;

float dashes() {
  float perPixel = max(fwidth(vDashes), 1e-5);
  if (vDashes < 0.0) return 1.0;
  float offMiddle = abs(fract(vDashes - 0.5 * FILLED + 0.5) - 0.5);
  float dash = clamp((0.5 * FILLED - offMiddle) / perPixel + 0.5, 0.0, 1.0);
  // Finer than the pixels, they run together.
  return mix(dash, 0.6, smoothstep(0.2, 0.4, perPixel));
}

void main() {
  float alpha = vPaint.a * dashes() * clamp(vHalfWidth + 0.5 - abs(vAcross), 0.0, 1.0);
  alpha *= 1.0 - smoothstep(1500.0, 6000.0, vDistance);
  if (alpha < 0.01) discard;
  gl_FragColor = vec4(vPaint.rgb, alpha);
  #include <colorspace_fragment>
}
