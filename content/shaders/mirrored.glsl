// The location's surroundings, for surfaces that mirror them. They stand apart from common.glsl because a shader is
// compiled once for each state of the keywords that it reads, and most have no use for this one.
#ifdef ENVIRONMENT_MAP
uniform mediump samplerCube global_PMREM;
#endif

// What a smooth surface mirrors.
vec3 Mirrored(vec3 direction) {
#ifdef ENVIRONMENT_MAP
  vec4 around = textureLod(global_PMREM, direction, 0.0);
  return Light(around.rgb) * (1.0 + 3.0 * smoothstep(0.95, 1.0, min(around.r, around.b)));  // white is a lamp
#else
  return mix(Light(ground.rgb) * 0.7, Sky(direction), smoothstep(-0.1, 0.05, direction.y));
#endif
}
