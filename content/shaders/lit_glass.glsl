// Lit, for glass without a texture. Batches use its texture coordinates for the number of the copy.
#include "lit.glsl"
