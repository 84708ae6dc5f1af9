// A skin of light that is brightest where it turns away from the eye: shields and phantoms.
#vertex
uniform vec4 _Color;
out vec3 world;
out vec3 normal;
out vec4 tint;
void main() {
  world = WorldPosition();
  normal = WorldNormal();
  tint = _Color * instanceColor;
  gl_Position = worldToClip * vec4(world, 1.0);
}

#fragment
uniform float faded;  // 0 whole to 1 gone
in vec3 world;
in vec3 normal;
in vec4 tint;
void main() {
  float rim = 1.0 - abs(dot(normalize(normal), normalize(eye.xyz - world)));
  fragment = vec4(tint.rgb, tint.a * (0.2 + 0.8 * rim * rim) * (1.0 - faded));
}
