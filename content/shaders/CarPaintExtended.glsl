// The body of a car, with its dents. Keywords, besides those of Car/effects.glsl:
//   GLASS                 lamps: each detail has a colour and a glow in place of the paint map
//   _TYPE_GLINTCOAT       metal flakes
//   _TYPE_SUPERGLINTCOAT  flakes, and a colour that shifts with the angle
#tag Wireframe
#include "Car/light.glsl"

#vertex
#include "Car/details.glsl"
#ifdef GLASS
uniform vec4 _CarPaintConstants[16], _CarPaintConstants2[16];
uniform float _CarPaintConstants3[16];
#else
uniform vec4 _CarPaintConstants[8], _CarPaintConstants2[8];
#endif
uniform vec4 _DamageBoxes[6];
uniform vec3 _NoiseScale, _PositionNoiseAmplitude, _NormalNoiseAmplitude, _Indentation;
out vec4 painted;   // its place in the paint map, its share of the light, and its damage
flat out vec4 own;  // glass: colour and glow; paint: x is 1 where it has flakes

// Three waves of -1..1 that depend only on the place, so that neighbouring panels crumple together.
vec3 Crumple(vec3 place) { return abs(fract((place + place.yzx * 0.61 - place.zxy * 0.37) * 0.16) - 0.5) * 4.0 - 1.0; }

void main() {
  vec4 box = _DamageBoxes[int(vertexColor.g * 255.0 + 0.5)], second = _CarPaintConstants2[Detail()];
  float damage = dot(box, vec4(1.0, vertexColor.ba, vertexColor.b * vertexColor.a));
  vec3 crumple = Crumple(vertexPosition * _NoiseScale);
  vec3 inwards = vec3(-vertexPosition.x, 0.6 - vertexPosition.y, -0.45 * vertexPosition.z);
  vec3 point = vertexPosition + (crumple * _PositionNoiseAmplitude + inwards * _Indentation) * damage;
  PassOn(Placed(point), Turned(vertexNormal + crumple.zxy * _NormalNoiseAmplitude * damage), _CarPaintConstants[Detail()], second.x);
  painted = vec4(vertexUv, Openness(), damage * (0.75 + 0.5 * crumple.x * crumple.y));
#ifdef GLASS
  own = vec4(second.yzw, _CarPaintConstants3[Detail()]);
#else
  own = vec4(second.y, 0.0, 0.0, 0.0);
#endif
}

#fragment
uniform sampler2D _DecalsMap, _SparklesTexture, _ChameleonTexture;
uniform float _TextureMipMapBias, _SparklesUVScale, _SparklesIntensity;
in vec4 painted;
flat in vec4 own;

void main() {
  vec3 n = normalize(normal), toEye = normalize(eye.xyz - world);
#ifdef GLASS
  float glow = own.a * (1.0 - 0.8 * painted.w);
  Finish(Lit(own.rgb, vec3(0.0), n, toEye, 1.0 - 0.5 * glow).rgb + Light(own.rgb) * glow, glow * 0.6, 1.0, n, toEye);
#else
  vec3 color = texture(_DecalsMap, painted.xy, _TextureMipMapBias * 0.5).rgb, sheen = vec3(0.0);
#if defined(_TYPE_GLINTCOAT) || defined(_TYPE_SUPERGLINTCOAT)
  float facing = max(dot(n, toEye), 0.0);
  float flake = texture(_SparklesTexture, (local.zx + local.yy * vec2(0.37, 1.0)) * _SparklesUVScale).a;
#ifdef _TYPE_SUPERGLINTCOAT
  color *= mix(vec3(1.0), 2.0 * texture(_ChameleonTexture, vec2(1.0 - facing, 0.5)).rgb, own.x);
#endif
  sheen = (Light(color) + 0.04) * (0.35 + flake * _SparklesIntensity) * own.x;
  color *= 1.0 - own.x * 0.2 * (1.0 - facing);
#endif
  // Where it is badly dented, the paint is scraped off.
  color = mix(color, vec3(0.3, 0.29, 0.29), smoothstep(0.45, 1.1, painted.w) * 0.7);
  Finish(Lit(color, sheen, n, toEye, painted.z).rgb, 0.0, 1.0, n, toEye);
#endif
}
