// Takes the stairs out of slanted edges: where the brightness jumps, it blurs along the edge.
#vertex
out vec2 uv;

void main() {
  vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
  uv = corner * 0.5 + 0.5;
  gl_Position = vec4(corner, 0.0, 1.0);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;

float Brightness(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }
float At(vec2 place) { return Brightness(texture(_MainTex, place).rgb); }

void main() {
  vec2 pixel = 1.0 / vec2(textureSize(_MainTex, 0));
  vec3 here = texture(_MainTex, uv).rgb;
  float middle = Brightness(here);
  float a = At(uv + pixel * vec2(-0.5, -0.5)), b = At(uv + pixel * vec2(0.5, -0.5));
  float c = At(uv + pixel * vec2(-0.5, 0.5)), d = At(uv + pixel * vec2(0.5, 0.5));
  float low = min(middle, min(min(a, b), min(c, d))), high = max(middle, max(max(a, b), max(c, d)));
  fragment = vec4(here, 1.0);
  if (high - low < max(0.04, high * 0.1)) return;

  vec2 along = vec2(c + d - a - b, a + c - b - d);
  along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.03), -6.0, 6.0) * pixel;
  vec3 near = (texture(_MainTex, uv - along / 6.0).rgb + texture(_MainTex, uv + along / 6.0).rgb) * 0.5;
  vec3 wide = near * 0.5 + (texture(_MainTex, uv - along * 0.5).rgb + texture(_MainTex, uv + along * 0.5).rgb) * 0.25;
  float reached = Brightness(wide);
  fragment.rgb = reached < low || reached > high ? near : wide;
}
