// A line's edge on the screen: the same number of pixels from its middle however far away it is and however it runs.

// CSS px.
uniform vec2 uPicture;

varying float vAcross;
varying float vHalfWidth;

// `direction` is the line's at this point, `side` is −1 or 1.
vec4 lineEdge(vec3 point, vec3 direction, float side, float halfWidth) {
  vec4 here = projectionMatrix * viewMatrix * vec4(point, 1.0);
  vec4 ahead = projectionMatrix * viewMatrix * vec4(direction, 0.0);
  // Where the point would move on the screen; this holds behind the camera, too.
  vec2 run = (ahead.xy * here.w - here.xy * ahead.w) * uPicture;
  vec2 normal = vec2(-run.y, run.x) / max(length(run), 1e-9);

  // Half a pixel more, over which the edge fades.
  vHalfWidth = halfWidth;
  vAcross = side * (halfWidth + 0.5);
  here.xy += normal * vAcross * 2.0 / uPicture * here.w;
  return here;
}
