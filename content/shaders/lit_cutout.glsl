// Lit, with holes where the texture is less than half opaque: fences and foliage.
#define CUTOUT 1
#include "lit.glsl"
