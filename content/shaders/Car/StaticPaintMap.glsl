// Fills a painted part into a car's paint map. The mesh's positions are its place in the map.
#vertex
uniform vec4 _TexcoordScaleOffset;
out vec2 place;

void main() {
  place = vertexPosition.xy;
  gl_Position = vec4(place * _TexcoordScaleOffset.xy + _TexcoordScaleOffset.zw, 0.0, 1.0);
}

#fragment
uniform vec4 _Color, _StaticDecalColor;
uniform float _DiffSpecTileCount;
uniform sampler2D _DiffuseMap, _SpecularMap, _StaticDecalMap, _PrecomputedDecalTexture, _AoMap;
in vec2 place;

void main() {
  vec4 fixedLayer = texture(_StaticDecalMap, place) * _StaticDecalColor;
  vec3 color = mix(_Color.rgb * texture(_DiffuseMap, place * _DiffSpecTileCount).rgb, fixedLayer.rgb, fixedLayer.a);
#ifdef WITH_DECALS
  vec4 decals = texture(_PrecomputedDecalTexture, place);
  color = mix(color, decals.rgb, decals.a) * texture(_AoMap, place).r;
#endif
  fragment = vec4(color, texture(_SpecularMap, place * _DiffSpecTileCount).r);
}
