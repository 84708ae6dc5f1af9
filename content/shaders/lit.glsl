// Things in the light of sun and sky.
#vertex
out vec3 world;
out vec3 normal;
out vec2 uv;
out vec4 tint;

void main() {
  world = WorldPosition();
  normal = WorldNormal();
  uv = vertexUv;
  tint = vertexColor * instanceColor;
  gl_Position = worldToClip * vec4(world, 1.0);
}
#fragment
uniform vec4 color;
uniform sampler2D texture0;
uniform float gloss;       // 0 rough to 1 polished
uniform float reflection;  // share of the sky that it mirrors when seen from the front
uniform float glow;        // light of its own, as a share of its colour
in vec3 world;
in vec3 normal;
in vec2 uv;
in vec4 tint;

void main() {
  vec4 base = color * tint * texture(texture0, uv);
  vec3 albedo = Light(base.rgb);
  vec3 n = normalize(gl_FrontFacing ? normal : -normal);
  vec3 toEye = normalize(eye.xyz - world);
  vec3 sun = Light(sunColor.rgb) * sunColor.w;

  float facing = dot(n, toSun.xyz);
  float lit = facing > 0.0 ? Sunlight(world) : 0.0;
  vec3 around = mix(Light(ground.rgb), mix(Light(skyHorizon.rgb), Light(skyTop.rgb), 0.35), n.y * 0.5 + 0.5) * ground.w;
  vec3 light = albedo * (sun * max(facing, 0.0) * lit + around + glow);

  if (gloss > 0.0) {
    float rim = 1.0 - max(dot(n, toEye), 0.0);
    float mirrored = reflection + (1.0 - reflection) * gloss * rim * rim * rim * rim * rim;
    vec3 bounced = reflect(-toEye, n);
    light = mix(light, Mirrored(bounced), mirrored);
    float power = exp2(3.0 + gloss * 7.0);
    vec3 halfway = normalize(toEye + toSun.xyz);
    light += sun * lit * gloss * gloss * power * 0.02 * pow(max(dot(n, halfway), 0.0), power);
    base.a = mix(base.a, 1.0, mirrored);
  }
  fragment = vec4(Shown(Fogged(light, world)), base.a);
}
