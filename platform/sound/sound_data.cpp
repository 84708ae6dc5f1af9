#include "platform/sound/sound_data.h"

#include <SDL2/SDL_audio.h>

extern "C" int stb_vorbis_decode_memory(const unsigned char* bytes, int length, int* channels, int* rate,
                                        short** samples);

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
  std::vector<Uint8> place(static_cast<size_t>(length) * static_cast<size_t>(std::max(change.len_mult, 1)));
  std::memcpy(place.data(), read, length);
  SDL_FreeWAV(read);
  change.buf = place.data();
  change.len = static_cast<int>(length);
  change.len_cvt = change.len;
  if (change.needed) SDL_ConvertAudio(&change);
  sound->samples.resize(static_cast<size_t>(change.len_cvt) / 2);
  std::memcpy(sound->samples.data(), place.data(), sound->samples.size() * 2);
  return sound;
}

std::shared_ptr<Asset> LoadVorbis(std::string_view bytes) {
  auto sound = std::make_shared<SoundData>();
  short* read = nullptr;
  const int count = stb_vorbis_decode_memory(reinterpret_cast<const unsigned char*>(bytes.data()),
                                             ToInteger<int>(static_cast<double>(bytes.size())),
                                             &sound->channels, &sound->rate, &read);
  const std::unique_ptr<short, decltype(&std::free)> owned(read, &std::free);
  if (count < 0 || sound->channels < 1 || sound->channels > 2)
    throw std::runtime_error("not a readable sound");
  sound->samples.assign(read, read + static_cast<size_t>(count) * static_cast<size_t>(sound->channels));
  return sound;
}

const bool loadsWave = Resources::AddLoader<SoundData>(".wav", &LoadWave);
const bool loadsVorbis = Resources::AddLoader<SoundData>(".ogg", &LoadVorbis);

}  // namespace

SoundData SoundData::ToMono() const {
  SoundData mono;
  mono.rate = rate;
  for (size_t i = 0; i + 1 < samples.size(); i += 2)
    mono.samples.push_back(static_cast<int16_t>((samples[i] + samples[i + 1]) / 2));
  return mono;
}

}  // namespace zr
