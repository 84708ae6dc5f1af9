// Tyre marks. A vertex's x is its side of the strip; its texture coordinates are its place in the world and its opacity.
// The strip is twice as wide as the tyre, whose tread is drawn along its middle.
#vertex
out float across, strength;
void main() {
  vec3 world = vec3(vertexUv, vertexUvZw.x);
  across = vertexPosition.x * 2.0 - 1.0;
  strength = clamp(vertexUvZw.y * 2.5, 0.0, 1.0) * (1.0 - Fog(world).a);
  gl_Position = worldToClip * vec4(world + vec3(0.0, 0.02, 0.0), 1.0);
}

#fragment
in float across, strength;
void main() {
  float tread = (1.0 - smoothstep(0.4, 0.6, abs(across))) * (0.85 + 0.15 * cos(across * 20.0));
  fragment = vec4(0.03, 0.03, 0.04, tread * strength * 0.7);
}
