// Things in the light of sun and sky. Keywords:
//   CAR       stays sharp in the speed blur
//   ROAD      glitters towards the sun, and takes the wireframe look's road colours but no snow
//   GLOSSY    mirrors the surroundings and has highlights, as its gloss and reflection say
//   POLISHED  takes reflection and highlight from the cubemaps that a MaterialSetuper gives it
//   UNTINTED  keeps its vertices' colours whatever its renderer's, and takes no snow
//   OWN_GLOW  each shape of the mesh has a glow of its own, which its vertices' alpha tells
//   FACADE    where the texture's alpha is 0 it is glass, which takes no tint and alone glows; v is the height in metres
//   FUR       is brighter towards its rim, by the lookup of a FurSettings
//   DISTANT   takes only half of the fog
#tag Wireframe
#vertex
out vec3 world;
out vec3 normal;
out vec2 uv;
out vec4 tint;
out vec3 shadowPlace;
out vec3 around;
out vec4 haze;

void main() {
  world = WorldPosition();
  normal = normalize(WorldNormal());
  uv = vertexUv;
#ifdef UNTINTED
  tint = vertexColor;
#else
  tint = Tint();
#endif
  // Looked up a little before a surface that the sun grazes, which would otherwise be covered with scales of shadow.
  shadowPlace = ShadowPlace(world + normal * length(cross(normal, toSun.xyz)) * 0.2);
  around = Around(normal);
#ifdef AMBIENT_SHARE
  around *= AMBIENT_SHARE(normal);
#endif
  haze = Fog(world);
#ifdef DISTANT
  haze.a *= 0.5;
#endif
  gl_Position = worldToClip * vec4(world, 1.0);
}
#fragment
#include "mirrored.glsl"
uniform vec4 _Color;
uniform sampler2D _MainTex;
uniform vec2 uvScale;      // how often it repeats for each unit of the mesh's coordinates, mostly metres
#ifdef GLOSSY
uniform float gloss;       // 0 rough to 1 polished
uniform float reflection;  // share of the sky that it mirrors when seen from the front
#endif
uniform float glow;        // light of its own, as a share of its colour
#ifdef ROAD
uniform vec3 global_SunDirection, global_SunColor;
uniform vec4 global_RoadSpecularIntensityConst;  // its dot product with a texel is how strongly that glitters
#endif
#ifdef FACADE
uniform vec3 streetLight;  // on the lowest storeys
#endif
#ifdef FUR
uniform sampler2D _FurLookup;
#endif
#ifdef POLISHED
uniform mediump samplerCube _Emap, _SpecularCubemap;
uniform vec4 _FresnelConstants;
#endif
in vec3 world;
in vec3 normal;
in vec2 uv;
in vec4 tint;
in vec3 shadowPlace;
in vec3 around;
in vec4 haze;

void main() {
  vec4 texel = texture(_MainTex, uv * uvScale);
  vec4 base = _Color * tint * texel;
  float shine = glow;
#ifdef OWN_GLOW
  shine = 2.0 * (1.0 - tint.a);
#endif
  float bloom = shine;
#ifdef FACADE
  base = vec4(mix(texel.rgb, base.rgb, texel.a), 1.0);
  shine *= 1.0 - texel.a;
  bloom = shine * texel.g * 0.5;
#endif
#ifdef CUTOUT
  if (base.a < 0.5) discard;
#endif
  vec3 sun = Light(sunColor.rgb) * sunColor.w;
  vec3 n = normalize(normal);
#if defined(SNOW) && !defined(CAR) && !defined(ROAD) && !defined(UNTINTED) && !defined(GLOSSY) && !defined(POLISHED)
  base.rgb = mix(base.rgb, vec3(0.93, 0.96, 1.0), smoothstep(0.55, 0.8, n.y));
#endif
  float facing = dot(n, toSun.xyz);
  float lit = facing > 0.0 ? Sunlight(shadowPlace) : 0.0;
  vec3 light = Light(base.rgb) * (sun * (facing * lit) + around + shine);
#ifdef FACADE
  light += Light(base.rgb) * streetLight * clamp(1.5 - uv.y * 0.06, 0.0, 1.5);
#endif
#ifdef FUR
  vec2 rim = texture(_FurLookup, vec2(dot(n, normalize(eye.xyz - world)), 0.5)).rg;
  light += Light(base.rgb) * (rim.r + (1.0 - rim.g) * 0.5);
#endif

#if defined(ROAD) && defined(ENVIRONMENT_MAP)
  float path = max(dot(n, normalize(normalize(eye.xyz - world) + global_SunDirection)), 0.0);
  for (int i = 0; i < 5; ++i) path *= path;
  light += global_SunColor * (0.06 * lit * path * max(dot(vec4(texel.rgb, 1.0), global_RoadSpecularIntensityConst), 0.0));
#endif
#ifdef POLISHED
  vec3 seen = normalize(world - eye.xyz), mirror = reflect(seen, n);
  float flatness = 1.0 + dot(seen, n);
  flatness *= flatness;
  light += Light(textureLod(_Emap, mirror, 2.0).rgb) * (_FresnelConstants.y + _FresnelConstants.x * flatness * flatness);
  light += textureLod(_SpecularCubemap, mirror, 0.0).rgb * lit;
#elif defined(GLOSSY)
  vec3 toEye = normalize(eye.xyz - world);
  float rim = 1.0 - max(dot(n, toEye), 0.0);
  float mirrored = reflection + (1.0 - reflection) * gloss * rim * rim * rim * rim * rim;
  light = mix(light, Mirrored(reflect(-toEye, n)), mirrored);
  float power = exp2(3.0 + gloss * 7.0);
  vec3 halfway = normalize(toEye + toSun.xyz);
  light += sun * lit * gloss * gloss * power * 0.02 * pow(max(dot(n, halfway), 0.0), power);
  base.a = mix(base.a, 1.0, mirrored);
#endif
  fragment = vec4(Shown(mix(light, haze.rgb, haze.a)), base.a);
#if !defined(BLENDED) && defined(CAR)
  fragment.a = SceneAlpha(world, glow, _MotionBlurDepthValuesCar);
#elif !defined(BLENDED)
  fragment.a = SceneAlpha(world, bloom * (1.0 - haze.a), _MotionBlurDepthValues);
#endif
}
