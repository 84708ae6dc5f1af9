// The quads of all lens flares, added to the pre-composed picture.
#vertex
uniform sampler2D _ColorTex;
uniform vec4 ClipSpaceToTexcoord;
uniform float ColorMultiplier;
out vec4 uv;  // in the atlas, and on the screen
flat out vec3 tint;
void main() {
  uv = vec4(vertexUv, vertexPosition.xy * ClipSpaceToTexcoord.xy + ClipSpaceToTexcoord.zw);
  tint = texture(_ColorTex, vertexUv2.xy).rgb * ColorMultiplier;
  gl_Position = vec4(vertexPosition, 1.0);
}

#fragment
uniform sampler2D _MainTex, _LensTex;
in vec4 uv;
flat in vec3 tint;
void main() {
  vec4 picture = texture(_MainTex, uv.xy);
  fragment = vec4(tint * picture.rgb * picture.a * (0.8 + texture(_LensTex, uv.zw).rgb * 0.5), 0.0);
}
