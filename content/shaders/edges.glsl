// Takes the stairs out of slanted edges: where the brightness jumps, it blurs along the edge.
float Brightness(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }

vec3 SmoothEdges(sampler2D picture, vec2 uv) {
  vec2 pixel = 1.0 / vec2(textureSize(picture, 0));
  vec3 here = texture(picture, uv).rgb;
  vec3 lower = texture(picture, uv + pixel * vec2(-0.5, -0.5)).rgb, upper = texture(picture, uv + pixel * 0.5).rgb;
  float a = Brightness(lower), b = Brightness(texture(picture, uv + pixel * vec2(0.5, -0.5)).rgb);
  float c = Brightness(texture(picture, uv + pixel * vec2(-0.5, 0.5)).rgb), d = Brightness(upper);
  float middle = Brightness(here);
  float low = min(middle, min(min(a, b), min(c, d))), high = max(middle, max(max(a, b), max(c, d)));
  // A software renderer runs both sides of every branch, but leaves a loop once none of its pixels needs it.
  int samples = high - low < max(0.04, high * 0.1) ? 0 : 4;
  vec2 along = vec2(c + d - a - b, a + c - b - d);
  along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.03), -6.0, 6.0) * pixel;
  vec3 sum = vec3(0.0), near = here;
  vec2 shift = along / 6.0;
  for (int i = 0; i < samples; ++i) {
    sum += texture(picture, uv + shift).rgb;
    if (i == 1) near = sum * 0.5;
    shift = i == 1 ? along * 0.5 : -shift;
  }
  float reached = Brightness(sum) * 0.25;
  return samples == 0 || reached < low || reached > high ? near : sum * 0.25;
}
