// Tinted glass that mirrors more, and hides more, the flatter it is seen.
#include "Car/light.glsl"

#vertex
uniform vec4 _FresnelConstants;

void main() {
  float reflection = _FresnelConstants.x + _FresnelConstants.y;
  PassOn(WorldPosition(), WorldNormal(), vec4(reflection, _FresnelConstants.x / max(reflection, 1e-3), 0.0, 300.0), 2.0);
}

#fragment
uniform vec4 _Color;

void main() {
  vec3 n = normalize(normal), toEye = normalize(eye.xyz - world);
  vec4 lit = Lit(_Color.rgb, vec3(0.0), n, toEye, 1.0);
  Finish(lit.rgb, 0.0, mix(_Color.a, 1.0, min(lit.a + lit.g, 1.0)), n, toEye);
}
