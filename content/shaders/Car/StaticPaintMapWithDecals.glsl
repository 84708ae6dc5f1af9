#define WITH_DECALS
#include "Car/StaticPaintMap.glsl"
