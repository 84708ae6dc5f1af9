// The speed blur's way and strength at a point of the screen.
uniform vec4 radialBlurCenter, radialBlurMaskIntensityConst, aspectCorrection;
uniform float radialBlurDistance;

// 0..1. `depth` is that of the scene texture: high close by, 0 far away and on cars.
float BlurMask(vec2 uv, float depth) {
  vec4 mask = radialBlurMaskIntensityConst;
  float fromCenter = length((uv - radialBlurCenter.xy) * aspectCorrection.xy);
  return min(clamp(fromCenter * mask.x + mask.y, 0.0, 1.0) * mask.w * depth, 1.0);
}

vec2 BlurWay(vec2 uv) { return (clamp(radialBlurCenter.xy, -1.0, 2.0) - uv) * radialBlurDistance; }
