// A picture on a canvas in the world with a band of light on it: see UIBlink. The mask is the band's profile.
#vertex
out vec2 uv;
out vec4 tint;
out float across;

void main() {
  uv = vertexUv;
  tint = Tint();
  across = (vertexPosition.x + vertexPosition.y * 0.5) * 0.01;
  gl_Position = worldToClip * vec4(WorldPosition(), 1.0);
}
#fragment
uniform sampler2D _MainTex, _MaskTex;
uniform vec4 _Values;  // the band's place, and its strength
in vec2 uv;
in vec4 tint;
in float across;

void main() {
  fragment = tint * texture(_MainTex, uv);
  fragment.rgb += texture(_MaskTex, vec2((across - _Values.x) * 2.0 + 0.5, 0.5)).a * _Values.y;
}
