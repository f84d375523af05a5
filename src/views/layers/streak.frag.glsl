varying float vAlpha;
varying float vAcross;
varying float vHalfWidth;

void main() {
  float alpha = vAlpha * clamp(vHalfWidth + 0.5 - abs(vAcross), 0.0, 1.0);
  if (alpha < 0.01) discard;
  gl_FragColor = vec4(vec3(1.0), alpha);
}
