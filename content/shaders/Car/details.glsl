// For the vertex stage of a body. A vertex's red is the index of its paint detail plus 16 times its share of the light.
int Detail() { return int(vertexColor.r * 255.0 + 0.5) & 15; }
float Openness() { return float(int(vertexColor.r * 255.0 + 0.5) >> 4) / 15.0; }

#ifdef GLASS
vec3 Turned(vec3 v) { return vec3(dot(instanceX.xyz, v), dot(instanceY.xyz, v), dot(instanceZ.xyz, v)); }
vec3 Placed(vec3 point) { return Turned(point) + vec3(instanceX.w, instanceY.w, instanceZ.w); }
#else
uniform vec4 _CarPaintRotate[8], _CarPaintTranslate[8];

vec3 Turned(vec3 v) {
  vec4 turn = _CarPaintRotate[Detail()];
  vec3 across = 2.0 * cross(turn.xyz, v);
  return v + turn.w * across + cross(turn.xyz, across);
}
vec3 Placed(vec3 point) {
  vec4 place = _CarPaintTranslate[Detail()];
  return Turned(point * place.w) + place.xyz;
}
#endif
