// Depth as the sun sees it. Of a car that dissolves only what shows casts a shadow: see Car/effects.glsl.
#vertex
#ifdef CAR_DISOLVE
uniform vec4 _EffectValues;
uniform vec3 _EffectPosition, _EffectDirection;
out float below;
#endif

void main() {
  vec3 world = WorldPosition();
#ifdef CAR_DISOLVE
  below = _EffectValues.x + dot(world - _EffectPosition, _EffectDirection);
#endif
  gl_Position = worldToClip * vec4(world, 1.0);
}

#fragment
#ifdef CAR_DISOLVE
in float below;
#endif

void main() {
#ifdef CAR_DISOLVE
  if (below < 0.0) discard;
#endif
}
