// The light on a car, for all its shaders. The vertex stage calls PassOn, and the fragment stage Lit and then Finish.
// Its ambient light is graded from the underside to the roof by the road that it drives on.
uniform vec3 _CenterAmbient, _TopMinusCenterAmbient, _CarUPDirection;

#vertex
out vec3 world, normal, local, shadowPlace, around;
out vec4 haze;
flat out vec4 finish;  // reflection, its share that needs a flat angle, its blur, the highlight's sharpness
flat out float boost;  // of the highlight

void PassOn(vec3 place, vec3 direction, vec4 constants, float specularBoost) {
  world = place;
  normal = normalize(direction);
  local = vertexPosition;
  // Looked up well above the surface, so that houses shade the car, and its own coarse shadow doesn't.
  shadowPlace = ShadowPlace(world + toSun.xyz * 1.6);
  around = Around(normal) * (_CenterAmbient + _TopMinusCenterAmbient * dot(normal, _CarUPDirection));
  haze = Fog(world);
  finish = constants;
  boost = specularBoost;
  gl_Position = worldToClip * vec4(world, 1.0);
}

#fragment
#include "mirrored.glsl"
in vec3 world, normal, local, shadowPlace, around;
in vec4 haze;
flat in vec4 finish;
flat in float boost;

// The location, and over it the bright band and the dark ground of a studio, which show a body's shape anywhere.
vec3 BlurredMirror(vec3 direction) {
#ifdef ENVIRONMENT_MAP
  vec3 seen = textureLod(global_PMREM, direction, finish.z * 0.8).rgb;
  seen = Light(seen) * (1.0 + 3.0 * smoothstep(0.95, 1.0, min(seen.r, seen.b)));  // white is a lamp
#else
  vec3 seen = Mirrored(direction);
#endif
  float edge = 0.03 + finish.z * 0.12;
  float band = smoothstep(0.1 - edge, 0.1 + edge, direction.y) * smoothstep(0.75, 0.1, direction.y);
  return seen * 0.7 + band * 1.1 + 0.2 * max(direction.x, 0.0);
}

// Returns the light, and in w the share of it that is mirrored. `sheen` is the colour of a broad second highlight.
vec4 Lit(vec3 color, vec3 sheen, vec3 n, vec3 toEye, float open) {
  vec3 base = Light(color), sun = Light(sunColor.rgb) * sunColor.w * Sunlight(shadowPlace);
  float facing = max(dot(n, toEye), 0.0), rim = 1.0 - facing;
  // A little light from the camera keeps the paint's colour at night and in the shade.
  float fill = (0.08 + 0.2 * facing) * (2.1 - min(sun.g, 1.1));
  vec3 light = base * (sun * (0.62 * max(dot(n, toSun.xyz) + 0.12, 0.0)) + around * 0.8 + fill) * open;

  float metal = step(finish.y, 0.5);
  rim *= rim;
  float mirrored = finish.x * (1.0 - finish.y + finish.y * rim * rim * 0.6) * open;
  if (finish.x > 0.0) light = mix(light, BlurredMirror(reflect(-toEye, n)) * mix(0.55 + base * 1.3, base, metal), mirrored);

  float aligned = max(dot(n, normalize(toEye + toSun.xyz)), 0.0), broad = aligned * aligned;
  broad *= broad;
  broad *= broad;
  float sharp = aligned / (finish.w - finish.w * aligned + aligned);  // close to pow(), for less
  light += sun * (sheen * broad * broad + sharp * sharp * boost * 0.5);
  return vec4(light, mirrored);
}

#include "Car/effects.glsl"

// `glow` is 0..1. `coverage` counts only for a blended material.
void Finish(vec3 light, float glow, float coverage, vec3 n, vec3 toEye) {
  vec4 shown = WithEffects(vec4(Shown(mix(light, haze.rgb, haze.a)), glow), n, toEye);
#ifdef BLENDED
  fragment = vec4(shown.rgb, max(coverage, shown.a));
#else
  fragment = vec4(shown.rgb, SceneAlpha(world, shown.a, _MotionBlurDepthValuesCar));
#endif
}
