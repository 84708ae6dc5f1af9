// The wireframe look with softened lines.
#include "Wireframe/overlay.glsl"
vec4 Lines(vec2 place) { return (texture(_MainTex, place + _UVShifts.xy) + texture(_MainTex, place - _UVShifts.xy)) * 0.5; }
