/*
 * Loads .wav and .ogg sounds, converts them and decodes the compressed ones piece by piece. The
 * loaders are registered during static initialization. A wave becomes 16-bit samples at once,
 * whereas an .ogg keeps its bytes and gives only its format and length; each SoundStream then
 * opens a decoder of its own on those bytes, so several can share one SoundData.
 */
#include "platform/sound/sound_data.h"

#include <cstring>

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>
#undef STB_VORBIS_HEADER_ONLY

#include "platform/core/sdl.h"

namespace zr {

namespace {

std::shared_ptr<Asset> LoadWave(std::string_view bytes) {
  SDL_AudioSpec form{};
  Uint8* read = nullptr;
  Uint32 length = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), ToInteger<int>(static_cast<double>(bytes.size()))), 1,
                      &form, &read, &length))
    throw std::runtime_error(SDL_GetError());
  auto sound = std::make_shared<SoundData>();
  sound->rate = form.freq;
  sound->channels = form.channels > 1 ? 2 : 1;
  SDL_AudioCVT change;
  SDL_BuildAudioCVT(&change, form.format, form.channels, form.freq, AUDIO_S16SYS,
                    static_cast<Uint8>(sound->channels), form.freq);
  // SDL converts in place, so the buffer must hold the largest intermediate size, len_mult times
  // the source. From 8 to 16 bits, for example, 100 bytes grow to 200.
  std::vector<Uint8> place(static_cast<size_t>(length) * static_cast<size_t>(std::max(change.len_mult, 1)));
  std::memcpy(place.data(), read, length);
  SDL_FreeWAV(read);
  change.buf = place.data();
  change.len = static_cast<int>(length);
  // Stands when no conversion is needed; otherwise SDL_ConvertAudio overwrites it.
  change.len_cvt = change.len;
  if (change.needed) SDL_ConvertAudio(&change);
  sound->samples.resize(static_cast<size_t>(change.len_cvt) / 2);
  std::memcpy(sound->samples.data(), place.data(), sound->samples.size() * 2);
  return sound;
}

// The decoder keeps reading from `bytes`, which must stay alive and unchanged until it is closed.
stb_vorbis* OpenVorbis(const std::string& bytes) {
  stb_vorbis* decoder =
      stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(bytes.data()),
                             ToInteger<int>(static_cast<double>(bytes.size())), nullptr, nullptr);
  if (!decoder) throw std::runtime_error("not a readable sound");
  return decoder;
}

std::shared_ptr<Asset> LoadVorbis(std::string_view bytes) {
  auto sound = std::make_shared<SoundData>();
  sound->encoded = bytes;
  stb_vorbis* decoder = OpenVorbis(sound->encoded);
  const stb_vorbis_info form = stb_vorbis_get_info(decoder);
  sound->rate = static_cast<int>(form.sample_rate);
  sound->channels = std::min(form.channels, 2);
  sound->encodedFrames = stb_vorbis_stream_length_in_samples(decoder);
  stb_vorbis_close(decoder);
  return sound;
}

const bool loadsWave = Resources::AddLoader<SoundData>(".wav", &LoadWave);
const bool loadsVorbis = Resources::AddLoader<SoundData>(".ogg", &LoadVorbis);

}  // namespace

// Averages neighbouring samples as left and right without looking at `channels`, so the caller has
// to make sure that there are two. The sum is an int: 30000 and 32000 give 31000 without overflow.
SoundData SoundData::ToMono() const {
  SoundData mono;
  mono.rate = rate;
  for (size_t i = 0; i + 1 < samples.size(); i += 2)
    mono.samples.push_back(static_cast<int16_t>((samples[i] + samples[i + 1]) / 2));
  return mono;
}

float SoundData::Seconds() const {
  const size_t frames = IsStreamed() ? encodedFrames : samples.size() / static_cast<size_t>(channels);
  return static_cast<float>(frames) / static_cast<float>(rate);
}

std::string SoundData::ToWave() const {
  std::string wave;
  const auto number = [&](size_t value, int bytes) {
    for (int i = 0; i < bytes; i++) wave += static_cast<char>(value >> (8 * i));
  };
  const size_t length = samples.size() * 2, frameBytes = static_cast<size_t>(channels) * 2;
  // The size counts what follows it: 4 bytes for WAVE, 24 for the format chunk, 8 for the data
  // chunk's header, then the samples.
  wave += "RIFF", number(36 + length, 4);
  wave += "WAVEfmt ", number(16, 4), number(1, 2), number(static_cast<size_t>(channels), 2);
  number(static_cast<size_t>(rate), 4), number(static_cast<size_t>(rate) * frameBytes, 4);
  number(frameBytes, 2), number(16, 2);
  wave += "data", number(length, 4);
  return wave.append(reinterpret_cast<const char*>(samples.data()), length);
}

SoundStream::SoundStream(std::shared_ptr<const SoundData> data, float startSeconds, bool loop, int channels)
    : _data(std::move(data)), _decoder(OpenVorbis(_data->encoded)), _loop(loop), _channels(channels) {
  if (startSeconds > 0)
    stb_vorbis_seek(_decoder, static_cast<unsigned>(ToInt(startSeconds * static_cast<float>(_data->rate))));
}

SoundStream::~SoundStream() { stb_vorbis_close(_decoder); }

size_t SoundStream::Read(std::span<int16_t> samples) {
  size_t filled = 0;
  // At its end a loop rewinds and goes on filling the same piece. `rewound` means that the last
  // read gave nothing, so a second empty read in a row stops a sound without frames from spinning
  // here forever.
  for (bool rewound = false; filled < samples.size();) {
    const int frames = stb_vorbis_get_samples_short_interleaved(_decoder, _channels, samples.data() + filled,
                                                                static_cast<int>(samples.size() - filled));
    // The decoder counts per channel, the span single values: 500 stereo frames fill 1000.
    filled += static_cast<size_t>(frames * _channels);
    if (frames == 0 && (!_loop || rewound)) break;
    rewound = frames == 0;
    if (rewound) stb_vorbis_seek_start(_decoder);
  }
  return filled;
}

}  // namespace zr
