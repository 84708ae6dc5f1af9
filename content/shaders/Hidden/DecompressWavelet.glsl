// Rebuilds a CompressedTexture: each pixel is the average of its block plus or minus the block's three differences.
#vertex
void main() { gl_Position = vec4(vertexPosition.xy * 2.0 - 1.0, 0.0, 1.0); }

#fragment
uniform sampler2D _MainTex, _WaveletTex;
uniform sampler2D _FactorsTex;  // for each pixel of a block: 1 where it adds a difference, 0 where it subtracts it

vec4 Difference(ivec2 block, int tile) {
  return texelFetch(_WaveletTex, block + ivec2(tile * textureSize(_MainTex, 0).x, 0), 0) - 128.0 / 255.0;
}

void main() {
  ivec2 pixel = ivec2(gl_FragCoord.xy), block = pixel / 2;
  vec4 signs = texelFetch(_FactorsTex, pixel % 2, 0) * 2.0 - 1.0;
  fragment = signs.r * texelFetch(_MainTex, block, 0) + signs.g * Difference(block, 0) + signs.b * Difference(block, 1) +
             signs.a * Difference(block, 2);
}
