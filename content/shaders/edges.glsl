// Takes the stairs out of slanted edges: where the brightness jumps, it blurs along the edge, `reach` pixels far at most.
float Brightness(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }

vec3 SmoothEdges(sampler2D picture, vec2 uv, float reach) {
  // The nine pixels around give the colour here and the brightness half a pixel away in the four diagonal directions. Read
  // one by one, they cost a software renderer a third of a filtered sample each.
  ivec2 size = textureSize(picture, 0);
  vec2 place = uv * vec2(size), pixel = 1.0 / vec2(size), upper = fract(place), lower = 1.0 - upper;
  ivec2 at = ivec2(place), before = max(at - 1, 0), after = min(at + 1, size - 1);
  ivec3 rows = ivec3(before.y, at.y, after.y);
  vec2 first = max(0.5 - upper, 0.0), last = max(upper - 0.5, 0.0), second = 1.0 - first - last;
  vec3 shares = vec3(first.y, second.y, last.y), left, right;  // by row
  vec3 here = vec3(0.0);
  for (int i = 0; i < 3; ++i) {
    vec3 a = texelFetch(picture, ivec2(before.x, rows[i]), 0).rgb;
    vec3 b = texelFetch(picture, ivec2(at.x, rows[i]), 0).rgb;
    vec3 c = texelFetch(picture, ivec2(after.x, rows[i]), 0).rgb;
    here += (a * first.x + b * second.x + c * last.x) * shares[i];
    float middle = Brightness(b);
    left[i] = Brightness(a) * lower.x + middle * upper.x;
    right[i] = middle * lower.x + Brightness(c) * upper.x;
  }
  float a = dot(left.xy, vec2(lower.y, upper.y)), b = dot(right.xy, vec2(lower.y, upper.y));
  float c = dot(left.yz, vec2(lower.y, upper.y)), d = dot(right.yz, vec2(lower.y, upper.y));

  float middle = Brightness(here);
  float low = min(middle, min(min(a, b), min(c, d))), high = max(middle, max(max(a, b), max(c, d)));
  // A software renderer runs both sides of every branch, but leaves a loop once none of its pixels needs it.
  int samples = high - low < max(0.04, high * 0.1) ? 0 : 4;
  vec2 along = vec2(c + d - a - b, a + c - b - d);
  along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.03), -reach, reach) * pixel;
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
