// Places the quad of a pass, whose corners run from 0 to 1, on its target.
uniform vec4 vtxTransform;  // from the target's texture coordinates to clip space

// Transforms are a scale in xy and an offset in zw.
vec2 Transformed(vec2 point, vec4 transform) { return point * transform.xy + transform.zw; }

vec4 ClipPosition(vec2 onTarget) { return vec4(Transformed(onTarget, vtxTransform), 0.0, 1.0); }

// Keeps a sample within the part of a texture that `transform` leads to, whose neighbours hold other data.
vec2 Within(vec2 point, vec2 texel, vec4 transform) {
  return Transformed(clamp(point, texel * 0.5, 1.0 - texel * 0.5), transform);
}
