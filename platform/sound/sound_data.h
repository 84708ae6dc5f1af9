#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "platform/content/resources.h"

struct stb_vorbis;

namespace zr {

// One sound. A .wav file is held as samples; an .ogg file stays compressed and is decoded while it plays.
class SoundData : public Asset {
 public:
  int rate = 44100;              // samples per second and channel
  int channels = 1;              // 1 or 2
  std::vector<int16_t> samples;  // channels interleaved
  std::string encoded;           // the file of a streamed sound, which has no samples
  size_t encodedFrames = 0;      // its samples per channel

  bool IsStreamed() const { return !encoded.empty(); }
  float Seconds() const;
  SoundData ToMono() const;
  std::string ToWave() const;  // the samples as a .wav file
};

// Decodes a streamed sound piece by piece. A loop goes on from its first sample without a gap.
class SoundStream {
 public:
  SoundStream(std::shared_ptr<const SoundData> data, float startSeconds, bool loop, int channels);
  SoundStream(const SoundStream&) = delete;
  ~SoundStream();

  size_t Read(std::span<int16_t> samples);  // returns how many it has filled, which are fewer only at the end

 private:
  std::shared_ptr<const SoundData> _data;
  stb_vorbis* _decoder;
  bool _loop;
  int _channels;
};

}  // namespace zr
