// What the wireframe look needs of a surface. Red and green: its normal's x and y. Blue: its distance, in the unit of the
// transition divided by 64. Alpha: below 0.5 the strength of the grid, and 0.5 more on the road.
#vertex
out vec3 world;
out vec3 normal;
out vec2 uv;
void main() {
  world = WorldPosition();
  normal = WorldNormal();
  uv = vertexUv;
  gl_Position = worldToClip * vec4(world, 1.0);
}

#fragment
uniform float _GridScale, _UVGridScale, _GridFadeOut, _GridLight;
in vec3 world;
in vec3 normal;
in vec2 uv;

// 1 on the lines between whole numbers, a pixel wide. An axis along which the surface doesn't run has none.
float Grid(vec3 place) {
  vec3 pixel = fwidth(place);
  vec3 line = (1.0 - min(abs(fract(place + 0.5) - 0.5) / (pixel + 1e-6), 1.0)) * step(1e-4, pixel) * (1.0 - min(pixel * 2.5, 1.0));
  return max(line.x, max(line.y, line.z));
}

void main() {
  float depth = dot(world - eye.xyz, viewForward.xyz);
  float fade = clamp(1.0 - depth * _GridFadeOut, 0.0, 1.0) * min(_GridLight, 1.0) * 0.45;
#if defined(CAR)
  float grid = 0.0;
#elif defined(ROAD)
  float grid = 0.52 + Grid(vec3(uv * _UVGridScale, 0.0)) * fade;
#else
  float grid = Grid(world * _GridScale) * fade;
#endif
  fragment = vec4(normalize(normal).xy * 0.5 + 0.5, max(log(max(depth - 1.0, 1.0)) / 8.0, 0.004), grid);
}
