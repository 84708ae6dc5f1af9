// The wireframe look with sharp lines.
#include "Wireframe/overlay.glsl"
vec4 Lines(vec2 place) { return texture(_MainTex, place); }
