#pragma once

#include <cstdint>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

// The samples of one named sound: content/sounds/<name>.wav or .ogg, or made by code.
class SoundData : public Asset {
 public:
  int rate = 44100;              // samples per second and channel
  int channels = 1;              // 1 or 2
  std::vector<int16_t> samples;  // channels interleaved

  float Seconds() const { return static_cast<float>(samples.size()) / static_cast<float>(rate * channels); }
  SoundData ToMono() const;
};

}  // namespace zr
