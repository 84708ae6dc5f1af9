// The soft shadow under a car, on a quad whose texture coordinates run from -0.5 to 0.5. Only the alpha of _Color counts.
#vertex
out vec2 place;
out float strength;
#ifdef PROJECTED
uniform mat4 _Shadow2World;
uniform vec4 _SplineFactors, _CarShadowAttenuation, _TexcoordScaleOffset;
uniform vec3 _CarShadowCenter, _CarShadowDown;
uniform float _zOffset;
#endif

void main() {
#ifdef PROJECTED
  float x = vertexPosition.x, z = vertexPosition.y;
  float height = dot(_SplineFactors, vec4(x * z * z, (1.0 - x) * z * z, x, 1.0 - x));
  vec3 world = (_Shadow2World * vec4(x, height, z, 1.0)).xyz;
  float below = dot(world - _CarShadowCenter, _CarShadowDown);
  strength = clamp(below * _CarShadowAttenuation.x + _CarShadowAttenuation.y, 0.0, 1.0) * _CarShadowAttenuation.z;
  place = vertexUv * _TexcoordScaleOffset.xy + _TexcoordScaleOffset.zw;
  gl_Position = worldToClip * vec4(world, 1.0);
  gl_Position.z += _zOffset;
#else
  strength = 1.0;
  place = vertexUv;
  gl_Position = worldToClip * vec4(WorldPosition(), 1.0);
#endif
}

#fragment
uniform vec4 _Color;
in vec2 place;
in float strength;

void main() {
  vec2 beyond = max(abs(place) * 2.0 - vec2(0.4, 0.64), 0.0) / vec2(0.6, 0.36);
  fragment = vec4(0.0, 0.0, 0.0, smoothstep(1.0, 0.15, length(beyond)) * strength * _Color.a * 0.85);
}
