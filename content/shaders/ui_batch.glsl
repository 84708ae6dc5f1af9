// Groups of interface graphics in the scene. The whole part of the third texture coordinate is the vertex's group.
// Every group faces the camera.
#vertex
uniform vec4 _Positions[16], _Scales[16], _Colors[16];
out vec2 uv;
out vec4 tint;

void main() {
  int group = int(vertexUvZw.x);
  uv = vertexUv;
  tint = vertexColor * _Colors[group];
  mat3 rows = transpose(mat3(worldToClip));  // the first two point to the camera's right and up
  vec2 place = vertexPosition.xy * _Scales[group].xy;
  vec3 offset = normalize(rows[0]) * place.x + normalize(rows[1]) * place.y;
  gl_Position = worldToClip * vec4(_Positions[group].xyz + offset, 1.0);
}

#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;

void main() { fragment = tint * texture(_MainTex, uv); }
