// Depth as the sun sees it.
#vertex
void main() { gl_Position = worldToClip * vec4(WorldPosition(), 1.0); }
#fragment
void main() {}
