// The streaks that wind draws along the water, as they are seen from high above: −1 to 1.
float latticeValue(vec2 cell) {
  vec3 p = fract(vec3(cell.xyx) * 0.1031);
  p += dot(p, p.yzx + 33.33);
  return fract((p.x + p.y) * p.z);
}

float smoothNoise(vec2 point) {
  vec2 cell = floor(point);
  vec2 f = point - cell;
  f *= f * (3.0 - 2.0 * f);
  return 2.0 * mix(mix(latticeValue(cell), latticeValue(cell + vec2(1.0, 0.0)), f.x),
                   mix(latticeValue(cell + vec2(0.0, 1.0)), latticeValue(cell + vec2(1.0, 1.0)), f.x), f.y) - 1.0;
}

// Lanes of all widths, each as long as it shows at this many metres a pixel.
float windLanes(vec2 point, vec2 down, float perPixel) {
  vec2 lane = vec2(dot(point, vec2(-down.y, down.x)), dot(point, down) / 7.0);
  float sum = 0.0;
  float width = 4.0;
  for (int i = 0; i < 6; i++) {
    float pixels = width / perPixel;
    float share = smoothstep(4.0, 12.0, pixels) * (1.0 - smoothstep(60.0, 240.0, pixels));
    if (share > 0.0) sum += share * smoothNoise(lane / width + 17.0 * float(i));
    width *= 2.6;
  }
  return 0.5 * sum;
}
