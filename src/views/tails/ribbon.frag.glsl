#include <common>

uniform int uMode;
uniform vec3 uSpeedColors[4];
uniform vec3 uStarboard;
uniform vec3 uPort;
uniform vec3 uNoWind;
uniform vec3 uAccuracyColors[6];
uniform float uFogNear;
uniform float uFogFar;

varying vec4 vPaint;
varying float vKnown;
varying float vAge;
varying float vSpeed;
varying float vTack;
flat varying float vAccuracy;
varying float vDistance;

vec3 speedColor(float speed) {
  if (speed < SPEED_1) return mix(uSpeedColors[0], uSpeedColors[1], max(speed, 0.0) / SPEED_1);
  if (speed < SPEED_2) return mix(uSpeedColors[1], uSpeedColors[2], (speed - SPEED_1) / (SPEED_2 - SPEED_1));
  return mix(uSpeedColors[2], uSpeedColors[3], min((speed - SPEED_2) / (SPEED_3 - SPEED_2), 1.0));
}

vec3 tackColor(float tack) {
  return abs(tack) < 0.02 ? uNoWind : mix(uPort, uStarboard, 0.5 + 0.5 * tack);
}

vec3 accuracyColor(float metres) {
  if (metres < 0.0) return uAccuracyColors[5];
  if (metres <= ACCURACY_0) return uAccuracyColors[0];
  if (metres <= ACCURACY_1) return uAccuracyColors[1];
  if (metres <= ACCURACY_2) return uAccuracyColors[2];
  return metres <= ACCURACY_3 ? uAccuracyColors[3] : uAccuracyColors[4];
}

void main() {
  if (vKnown < 0.999) discard;
  vec3 color = vPaint.rgb;
  if (uMode == 1) color = speedColor(vSpeed);
  else if (uMode == 2) color = tackColor(vTack);
  else if (uMode == 3) color = accuracyColor(vAccuracy);

  float alpha = vPaint.a * (1.0 - 0.85 * vAge);
  alpha *= 1.0 - smoothstep(uFogNear, uFogFar, vDistance);
  // Right before the eye a line would cover the water.
  alpha *= 0.3 + 0.7 * smoothstep(3.0, 30.0, vDistance);
  gl_FragColor = vec4(color, alpha);
  #include <colorspace_fragment>
}
