// What the renderer sets for every shader. Colours in materials and scenes are as people see them; light is computed
// on their squares, and Shown() turns the sum back.
layout(std140) uniform Frame {
  mat4 worldToClip;
  mat4 worldToShadow;
  vec4 eye;         // w: seconds
  vec4 viewRight, viewUp, viewForward;
  vec4 toSun;       // w: strength of its shadows
  vec4 sunColor;    // w: brightness
  vec4 skyTop;      // w: share of clouds
  vec4 skyHorizon;
  vec4 ground;
  vec4 screen;      // pixels
};

// The light of the location. Without one, fog and ambient light are those of the scene's Surroundings.
uniform vec4 global_FogParams;  // the thickness at distance d is d * x + y; z: the most that it hides
uniform vec4 global_FogColor;
uniform vec3 global_Ambient;    // share of sky and ground that lights things from all sides
uniform vec3 global_LightDirection2, global_LightColor2, global_LightDirection3, global_LightColor3;

// How the post-processor wants depth and glow packed into the picture's alpha.
uniform vec4 _HighBufferInteractionConstants, _LowBufferInteractionConstants;
uniform vec4 _MotionBlurDepthValues, _MotionBlurDepthValuesCar;

vec3 Light(vec3 color) { return color * color; }

vec3 Shown(vec3 light) {
  light = light * (1.0 + light * 0.12) / (1.0 + light * 0.32);  // bright parts keep their colour
  return sqrt(light);
}

// The clear sky; below the horizon its rim goes on.
vec3 Sky(vec3 direction) {
  float height = max(direction.y, 0.0);
  vec3 color = mix(Light(skyHorizon.rgb), Light(skyTop.rgb), 1.0 - (1.0 - height) * (1.0 - height) * (1.0 - height));
  float near = max(dot(direction, toSun.xyz), 0.0);
  float glow = near * near * near * near;
  glow *= glow;
  color += Light(sunColor.rgb) * sunColor.w * (0.16 * glow * (1.0 - height) + 0.12 * glow * glow * glow * glow);
  return color;
}

// The alpha that an opaque surface writes: its depth in the upper four bits and its glow, 0..1, in the lower ones.
// `depthValues` is _MotionBlurDepthValues, or for cars, which speed must not blur, _MotionBlurDepthValuesCar. Without
// a post-processor it is 1.
float SceneAlpha(vec3 world, float glow, vec4 depthValues) {
  float depth = clamp(depthValues.y - dot(world - eye.xyz, viewForward.xyz) * depthValues.x, 0.0, 1.0);
  return floor(depth * _HighBufferInteractionConstants.x) * _HighBufferInteractionConstants.y +
         clamp(glow, 0.0, 1.0) * _LowBufferInteractionConstants.x + _LowBufferInteractionConstants.w;
}

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec4 vertexColor;
layout(location = 4) in vec4 instanceX;
layout(location = 5) in vec4 instanceY;
layout(location = 6) in vec4 instanceZ;
layout(location = 7) in vec4 instanceColor;
layout(location = 8) in vec2 vertexUvZw;
layout(location = 9) in vec4 vertexUv2;
layout(location = 10) in vec4 vertexTangent;

#ifdef INSTANCING
// A batch mesh holds numbered copies of one mesh, and these say where each stands: see rendering/instancing/. Of a
// rotation's x, y and z the whole part is the scale times 64 plus 128, and the rest a quarter of the quaternion plus 0.25.
uniform vec4 _InstancePositions[32], _InstanceRotations[32], _InstanceColors[32];

int CopyNumber() {
#if defined(COPY_IN_ALPHA)
  return int(vertexColor.a * 255.0 + 0.5);
#elif defined(COPY_IN_U)
  return int(vertexUv.x);
#else
  return int(vertexUvZw.x);
#endif
}

vec3 PlacedAsCopy(vec3 local) {
  vec4 turn = _InstanceRotations[CopyNumber()];
  vec3 whole = floor(turn.xyz + 0.25), axis = (turn.xyz - whole - 0.25) * 4.0;
  local *= (whole - 128.0) / 64.0;
  vec3 across = 2.0 * cross(axis, local);
  return local + turn.w * across + cross(axis, across);
}

vec3 WorldPosition() { return PlacedAsCopy(vertexPosition) + _InstancePositions[CopyNumber()].xyz; }
vec3 WorldNormal() { return PlacedAsCopy(vertexNormal); }

vec4 Tint() {
#ifdef COPY_IN_ALPHA
  return vec4(vertexColor.rgb, 1.0) * _InstanceColors[CopyNumber()];
#else
  return vertexColor * _InstanceColors[CopyNumber()];
#endif
}
#else
vec4 Tint() { return vertexColor * instanceColor; }

vec3 WorldPosition() {
  vec4 p = vec4(vertexPosition, 1.0);
  return vec3(dot(instanceX, p), dot(instanceY, p), dot(instanceZ, p));
}

vec3 WorldNormal() {
  return vec3(dot(instanceX.xyz, vertexNormal), dot(instanceY.xyz, vertexNormal), dot(instanceZ.xyz, vertexNormal));
}
#endif
#endif

vec3 ShadowPlace(vec3 world) { return (worldToShadow * vec4(world, 1.0)).xyz; }

// The light of the fog between the eye and a point, and in w how much of it there is. Changes slowly: worked out for
// corners, it is good for all between them.
vec4 Fog(vec3 world) {
  vec3 way = world - eye.xyz;
  float far = length(way);
  float thick = clamp(far * global_FogParams.x + global_FogParams.y, 0.0, 1.0);
  float glow = max(dot(way, toSun.xyz) / far, 0.0);
  glow *= glow;
  return vec4(Light(global_FogColor.rgb) + Light(sunColor.rgb) * sunColor.w * 0.12 * glow * glow,
              thick * (2.0 - thick) * global_FogParams.z);
}

// Light of sky, ground and the two fill lights on a surface that faces there.
vec3 Around(vec3 normal) {
  vec3 above = mix(Light(skyHorizon.rgb), Light(skyTop.rgb), 0.35);
  return mix(Light(ground.rgb), above, normal.y * 0.5 + 0.5) * global_Ambient +
         global_LightColor2 * max(dot(normal, global_LightDirection2), 0.0) +
         global_LightColor3 * max(dot(normal, global_LightDirection3), 0.0);
}

#ifdef FRAGMENT
uniform highp sampler2DShadow shadowMap;
layout(location = 0) out vec4 fragment;

// 1 in the light, less in the shadow. Takes what ShadowPlace() gives.
float Sunlight(vec3 at) {
  if (toSun.w <= 0.0) return 1.0;
  vec2 fromMiddle = abs(at.xy - 0.5);
  float rim = max(fromMiddle.x, fromMiddle.y);
  if (rim >= 0.5 || at.z >= 1.0) return 1.0;
  return mix(1.0, texture(shadowMap, at), toSun.w * clamp((0.5 - rim) * 12.0, 0.0, 1.0));
}
#endif
