// The same shadow on a grid over the unit square, which is bent onto the road.
#define PROJECTED
#include "CarShadow.glsl"
