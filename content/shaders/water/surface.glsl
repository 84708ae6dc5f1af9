// Water: its own colour from above, the reflection's at a flat angle, and the sun's path. See PlanarWater.
#vertex
out vec3 world;
out vec2 uv;
out vec4 haze;

void main() {
  world = WorldPosition();
  uv = vertexUv;
  haze = Fog(world);
  gl_Position = worldToClip * vec4(world, 1.0);
}
#fragment
uniform sampler2D _NormalMap, _LightMap;
uniform vec4 _TileData, _DistortionFactor, _Specular, _PlanarReflectionColor, _Tint, _Diffuse, _Fresnel;
uniform vec4 _NormalDistanceAttenuation, _SpecDiffShadowFactors;
uniform float _DiffuseFactor;
uniform vec3 global_WaterSunDirection, global_WaterSunColor;
in vec3 world;
in vec2 uv;
in vec4 haze;

void main() {
  vec3 toEye = eye.xyz - world;
  float far = length(toEye);
  toEye /= far;
  vec2 shares = _TileData.zw * clamp(far * _NormalDistanceAttenuation.xz + _NormalDistanceAttenuation.yw, 0.0, 1.0);
  vec2 slope = (texture(_NormalMap, world.xz * _TileData.x).rg * 2.0 - 1.0) * shares.x +
               (texture(_NormalMap, mat2(0.8, 0.6, -0.6, 0.8) * world.xz * _TileData.y).rg * 2.0 - 1.0) * shares.y;
  slope *= _DistortionFactor.xy;
  vec3 n = normalize(vec3(slope.x, 1.0, slope.y));
  vec2 lit = max(1.0 + (1.0 - texture(_LightMap, uv).r) * _SpecDiffShadowFactors.xy, 0.0);

  float rim = 1.0 - max(dot(n, toEye), 0.0);
  rim *= rim;
  vec3 own = Light(_Diffuse.rgb) * mix(1.0, max(dot(n, global_WaterSunDirection), 0.0), _DiffuseFactor) * lit.y;
  vec3 light = mix(own, Light(_PlanarReflectionColor.rgb * _Tint.rgb), mix(_Fresnel.x, _Fresnel.y, rim * rim));
  float glint = pow(max(dot(n, normalize(toEye + global_WaterSunDirection)), 0.0), _Specular.x) * _Specular.y * lit.x;
  light += global_WaterSunColor * glint;
  fragment = vec4(Shown(mix(light, haze.rgb, haze.a)), SceneAlpha(world, glint * _Specular.z, _MotionBlurDepthValues));
}
