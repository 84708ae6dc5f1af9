// Fills what nothing else has covered.
#vertex
out vec3 direction;

void main() {
  vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
  direction = viewForward.xyz + viewRight.xyz * corner.x + viewUp.xyz * corner.y;
  gl_Position = vec4(corner, 1.0, 1.0);
}
#fragment
in vec3 direction;

float Hash(vec2 p) {
  vec3 q = fract(vec3(p.xyx) * 0.1031);
  q += dot(q, q.yzx + 33.33);
  return fract((q.x + q.y) * q.z);
}

float Noise(vec2 p) {
  vec2 cell = floor(p), f = fract(p);
  f = f * f * (3.0 - 2.0 * f);
  return mix(mix(Hash(cell), Hash(cell + vec2(1, 0)), f.x), mix(Hash(cell + vec2(0, 1)), Hash(cell + vec2(1, 1)), f.x), f.y);
}

void main() {
  vec3 way = normalize(direction);
  vec3 light = Sky(way);
  float near = dot(way, toSun.xyz);
  light += Light(sunColor.rgb) * sunColor.w * 6.0 * smoothstep(0.9990, 0.9996, near);
  if (way.y > 0.02 && skyTop.w > 0.0) {
    vec2 p = way.xz / (way.y + 0.12) * 1.6 + eye.w * 0.004;
    float thick = Noise(p) * 0.55 + Noise(p * 2.3 + 7.0) * 0.3 + Noise(p * 5.1) * 0.15;
    float cloud = smoothstep(1.0 - skyTop.w, 1.35 - skyTop.w, thick) * smoothstep(0.02, 0.2, way.y);
    // Clouds are as bright as the horizon, and the more they hide of the sky, the greyer.
    vec3 rim = Light(skyHorizon.rgb);
    vec3 white = mix(rim, vec3(max(rim.r, rim.b)), rim.g * 0.6 + 0.35) * (1.0 - 2.4 * max(skyTop.w - 0.55, 0.0));
    light = mix(light, white * (1.0 + Light(sunColor.rgb) * 0.5 * max(near, 0.0)), cloud * 0.85);
  }
  float glow = smoothstep(0.9985, 0.9996, near);
  fragment = vec4(Shown(light), SceneAlpha(eye.xyz + direction * 1e4, glow, _MotionBlurDepthValues));
}
