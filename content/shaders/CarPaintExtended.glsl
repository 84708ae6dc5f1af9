// Car paint. Its ambient light is graded from the car's underside to its roof by the road that it drives on.
uniform vec3 _CenterAmbient, _TopMinusCenterAmbient, _CarUPDirection;
#define AMBIENT_SHARE(normal) (_CenterAmbient + _TopMinusCenterAmbient * dot(normal, _CarUPDirection))
#include "lit.glsl"
