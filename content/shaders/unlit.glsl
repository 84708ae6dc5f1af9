// Things that take no light: particles, trails, sprites. Blended ones fade out in the fog.
#vertex
uniform vec4 _Color;
uniform vec2 uvOffset;  // for textures that scroll
uniform float fadeNear;  // metres from the camera up to which it is thinner, so that a cloud doesn't cover the view
out vec3 world;
out vec2 uv;
out vec4 tint;
void main() {
  world = WorldPosition();
  uv = vertexUv + uvOffset;
  tint = _Color * Tint();
  tint.a *= 1.0 - Fog(world).a;
  if (fadeNear > 0.0) tint.a *= smoothstep(0.3, 1.0, distance(world, eye.xyz) / fadeNear);
  gl_Position = worldToClip * vec4(world, 1.0);
}

#fragment
uniform sampler2D _MainTex;
uniform float glow;  // of an opaque one, 0..1
in vec3 world;
in vec2 uv;
in vec4 tint;
void main() {
  fragment = tint * texture(_MainTex, uv);
#ifndef BLENDED
  fragment.a = SceneAlpha(world, glow, _MotionBlurDepthValues);
#endif
}
