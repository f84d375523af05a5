varying vec3 vGround;
varying float vLevel;

float corner(vec3 p) {
  p = fract(p * vec3(0.1031, 0.1130, 0.0973));
  p += dot(p, p.yzx + 33.33);
  return fract((p.x + p.y) * p.z);
}

float lumps(vec3 p) {
  vec3 cell = floor(p);
  vec3 f = p - cell;
  f *= f * (3.0 - 2.0 * f);
  vec2 o = vec2(0.0, 1.0);
  vec4 low = vec4(corner(cell), corner(cell + o.yxx), corner(cell + o.xxy), corner(cell + o.yxy));
  vec4 high = vec4(corner(cell + o.xyx), corner(cell + o.yyx), corner(cell + o.xyy), corner(cell + o.yyy));
  vec4 sides = mix(low, high, f.y);
  return mix(mix(sides.x, sides.y, f.x), mix(sides.z, sides.w, f.x), f.z);
}

// Steep ground is broken: rock lies in beds, and bushes and trees hold on where it is less so.
vec3 addCrags(vec3 colour) {
  float steep = 1.0 - smoothstep(0.72, 0.94, vLevel);
  if (steep <= 0.0) return colour;
  float beds = lumps(vGround / vec3(75.0, 24.0, 75.0));
  float blocks = lumps(vGround / vec3(21.0, 12.0, 21.0));
  colour *= 1.0 + steep * (beds * 0.5 + blocks * 0.7 - 0.6);
  float bushes = smoothstep(0.5, 0.68, beds * 0.6 + (1.0 - blocks) * 0.4);
  return mix(colour, vec3(0.045, 0.12, 0.04), bushes * steep * 0.6);
}
