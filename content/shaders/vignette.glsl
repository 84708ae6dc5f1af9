// Colours the rim of the picture. The mesh is a square from -1 to 1, which is drawn over the whole view.
#vertex
out vec2 place;
out vec4 tint;
void main() {
  place = vertexPosition.xy;
  tint = Tint();
  gl_Position = vec4(place, 0.0, 1.0);
}

#fragment
in vec2 place;
in vec4 tint;
void main() { fragment = vec4(tint.rgb, tint.a * smoothstep(0.65, 1.35, length(place))); }
