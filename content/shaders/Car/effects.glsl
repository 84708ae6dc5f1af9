// The effects that run over a whole car, each switched by its keyword and driven by the renderers' property block.
// Their colours carry in alpha how much they glow, already scaled for the picture's alpha.
#if defined(CAR_DISOLVE) || defined(CAR_SHIELD) || defined(CAR_GHOST)
uniform vec4 _EffectValues, _EffectColor;
uniform sampler2D _EffectNoiseTexture;

float GlowOf(vec4 color) { return min(color.a * 255.0 / 6.7, 1.0); }

// Metres along and round the car, so that a flat texture covers its top and its sides.
vec2 Wrapped() { return vec2(local.z, local.x + sign(local.x) * (1.0 - local.y)); }
#endif

#ifdef CAR_DISOLVE
uniform vec3 _EffectPosition, _EffectDirection;  // the car's origin, and its down

// Only what lies below the line shows. _EffectValues: the line's height and width, the noise's tiling and phase.
vec4 Dissolved(vec4 shown) {
  float noise = texture(_EffectNoiseTexture, world.xz * _EffectValues.z + _EffectValues.w).r;
  float width = max(_EffectValues.y, 1e-3);
  float below = (_EffectValues.x + dot(world - _EffectPosition, _EffectDirection)) / width + (noise - 0.5) * 2.0;
  if (below < 0.0) discard;
  float line = 1.0 - smoothstep(0.5, 1.0, below);
  return mix(shown, vec4(_EffectColor.rgb + 0.6 * max(1.0 - below * 3.0, 0.0), 1.0), line);
}
#endif

#ifdef CAR_SHIELD
uniform vec4 _EffectTextureABMul, _EffectTextureABAdd, _EffectNoiseTextureMAdd;
uniform sampler2D _EffectTextureA, _EffectTextureB;

// Two patterns drift over the car. _EffectValues: the upper and lower edge of the pulse, the bands in ten metres, and
// their phase. The pulse is where a wave along the car, 0..1 and stirred by the noise, lies between those edges.
vec4 Shielded(vec4 shown, float rim) {
  vec4 places = Wrapped().xyxy * _EffectTextureABMul + _EffectTextureABAdd;
  float pattern = texture(_EffectTextureA, places.xy).r * texture(_EffectTextureB, places.zw).r;
  float noise = texture(_EffectNoiseTexture, Wrapped() * _EffectNoiseTextureMAdd.xy + _EffectNoiseTextureMAdd.zw).r;
  float wave = fract(local.z * _EffectValues.z * 0.1 + _EffectValues.w * 10.0 + noise * 0.25);
  float pulse = smoothstep(_EffectValues.y, _EffectValues.x, wave) * step(wave, _EffectValues.x);
  float strength = min(0.12 * pattern + 0.3 * pulse + 0.7 * rim * rim * rim, 0.85);  // the paint stays what one sees
  return vec4(mix(shown.rgb, _EffectColor.rgb + 0.25 * pulse, strength), max(shown.a, strength * GlowOf(_EffectColor)));
}
#endif

#ifdef CAR_GHOST
uniform vec4 _PatchColor, _DirectionalityVals, _TextureScales, _RimSettings, _Transition;
uniform float _Cutout;
uniform sampler2D _NoiseTexture, _PatchTexture;

// A patch is a ghost while its number, which grows in blocks along the car, is below _Transition.x, and lights up from
// there to _Transition.y. The materials are opaque, so a ghost is seen through the holes that the noise cuts.
vec4 Haunted(vec4 shown, float rim) {
  float number = texture(_PatchTexture, Wrapped() * _TextureScales.y).r + floor(local.z * _DirectionalityVals.x) * _DirectionalityVals.y;
  if (number > _Transition.y) return shown;
  if (number > _Transition.x) return vec4(_PatchColor.rgb, GlowOf(_PatchColor));
  float strength = _RimSettings.y + _RimSettings.x * rim * rim;
  float noise = texture(_NoiseTexture, Wrapped() * _TextureScales.x).r;
  float dither = fract(dot(floor(gl_FragCoord.xy), vec2(0.5, 0.25)));
  if (strength * (0.5 + noise) * 0.5 + 0.6 * dither < _Cutout) discard;
  return vec4(mix(shown.rgb, _EffectColor.rgb, min(strength + 0.3, 1.0)), min(strength, 1.0) * GlowOf(_EffectColor));
}
#endif

// `shown` is the colour as people see it, with its glow in alpha.
vec4 WithEffects(vec4 shown, vec3 n, vec3 toEye) {
  float rim = 1.0 - abs(dot(n, toEye));
#ifdef CAR_SHIELD
  shown = Shielded(shown, rim);
#endif
#ifdef CAR_GHOST
  shown = Haunted(shown, rim);
#endif
#ifdef CAR_DISOLVE
  shown = Dissolved(shown);
#endif
  return shown;
}
