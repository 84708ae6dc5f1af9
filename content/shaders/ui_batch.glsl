// Groups of interface graphics in the scene. The whole part of the third texture coordinate is the vertex's group.
#vertex
uniform vec4 _Positions[16], _Scales[16], _Colors[16];
out vec2 uv;
out vec4 tint;

void main() {
  int group = int(vertexUvZw.x);
  uv = vertexUv;
  tint = vertexColor * _Colors[group];
  gl_Position = worldToClip * vec4(vertexPosition * _Scales[group].xyz + _Positions[group].xyz, 1.0);
}

#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;

void main() { fragment = tint * texture(_MainTex, uv); }
