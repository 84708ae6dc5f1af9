// The sum of eight waves, 0..1, with its high byte in red and the rest in green: see PlanarWater.
#vertex
out vec2 uv;

void main() {
  uv = vertexUv;
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#fragment
uniform vec4 WaveDesc0, WaveDesc1, WaveDesc2, WaveDesc3, WaveDesc4, WaveDesc5, WaveDesc6, WaveDesc7;
uniform vec4 Amps0, Amps1, Time0, Time1;
uniform sampler2D _lut;
in vec2 uv;

// The table's second sine breaks the crests up along their length.
float Wave(vec4 wave, float time) {
  vec2 phase = vec2(dot(wave.xy, uv) + wave.z * time + wave.w, uv.x * ceil(wave.y * 0.5) + wave.x * uv.y + wave.w * 3.0);
  return dot(textureLod(_lut, phase, 0.0).rg, vec2(256.0, 1.0) / 257.0);
}

void main() {
  float height = dot(Amps0, vec4(Wave(WaveDesc0, Time0.x), Wave(WaveDesc1, Time0.y), Wave(WaveDesc2, Time0.z), Wave(WaveDesc3, Time0.w)));
  if (Amps1 != vec4(0.0))
    height += dot(Amps1, vec4(Wave(WaveDesc4, Time1.x), Wave(WaveDesc5, Time1.y), Wave(WaveDesc6, Time1.z), Wave(WaveDesc7, Time1.w)));
  fragment = vec4(floor(height * 255.0) / 255.0, fract(height * 255.0), 0.0, 1.0);
}
