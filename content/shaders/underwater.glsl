// Things under water, in the light and fog of the scene's UnderwaterController.
#tag Wireframe
#vertex
uniform vec4 _Color, _AmbientColorTop, _AmbientColorBottom, _CausticsTransform, _CausticsValues, _UnderwaterFog;
uniform float _FogSelect;
out vec3 world;
out vec4 uv;  // of the surface, and of the caustics
out vec4 tint;
out vec4 light;  // ambient, and in alpha the strength of the caustics
out float haze;

void main() {
  world = WorldPosition();
  float up = normalize(WorldNormal()).y;
  uv = vec4(vertexUv, world.xz * _CausticsTransform.z + _CausticsTransform.xy);
  tint = _Color * vertexColor * instanceColor;
  light.rgb = Light(mix(_AmbientColorBottom.rgb, _AmbientColorTop.rgb, up * 0.5 + 0.5));
  light.a = _CausticsValues.x * (max(up, 0.0) + _CausticsValues.y) * clamp(world.y * _CausticsValues.z + _CausticsValues.w, 0.0, 1.0);
  float thick = max(distance(world, eye.xyz) * _UnderwaterFog.x + _UnderwaterFog.y, 0.0);
  haze = (_FogSelect < 0.5 ? min(thick, 1.0) : 1.0 - exp(-3.0 * pow(thick, _FogSelect))) * _UnderwaterFog.z;
  gl_Position = worldToClip * vec4(world, 1.0);
}

#fragment
uniform sampler2D _MainTex, _CausticsTex;
uniform vec4 _UnderwaterFogColor;
uniform vec2 uvScale;
in vec3 world;
in vec4 uv;
in vec4 tint;
in vec4 light;
in float haze;

void main() {
  vec3 base = Light(tint.rgb * texture(_MainTex, uv.xy * uvScale).rgb);
  vec3 lit = base * (light.rgb + texture(_CausticsTex, uv.zw).rgb * light.a);
  fragment = vec4(Shown(mix(lit, Light(_UnderwaterFogColor.rgb), haze)), SceneAlpha(world, 0.0, _MotionBlurDepthValues));
}
