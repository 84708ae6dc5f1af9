#include "platform/sound/sound.h"

#include <AL/al.h>
#include <AL/alc.h>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/frame.h"
#include "platform/sound/sound_data.h"

namespace zr {

namespace {

struct PlayingSound {
  uint32_t id;
  std::shared_ptr<SoundData> data;
  SoundSettings settings;
  float left;  // seconds to the end, at pitch 1; what ends it while there is no device
  ALuint source = 0;
};

struct SoundBuffer {
  std::shared_ptr<SoundData> data;
  bool mono;  // heard from a place: OpenAL places only sounds of one channel
  ALuint name;
};

ALCdevice* soundDevice = nullptr;
ALCcontext* soundContext = nullptr;
std::vector<PlayingSound> playing;
std::vector<SoundBuffer> buffers;
uint32_t lastVoice = 0;
bool soundsPaused = false;

PlayingSound* Find(Voice voice) {
  for (PlayingSound& sound : playing)
    if (sound.id == voice.id) return &sound;
  return nullptr;
}

ALuint BufferOf(const std::shared_ptr<SoundData>& data, bool placed) {
  const bool mono = placed && data->channels == 2;
  for (const SoundBuffer& buffer : buffers)
    if (buffer.data == data && buffer.mono == mono) return buffer.name;
  ALuint name = 0;
  alGenBuffers(1, &name);
  const SoundData single = mono ? data->ToMono() : SoundData();
  const SoundData& used = mono ? single : *data;
  alBufferData(name, used.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, used.samples.data(),
               static_cast<ALsizei>(used.samples.size() * 2), used.rate);
  buffers.push_back({data, mono, name});
  return name;
}

// OpenAL is right-handed.
void Place(ALuint source, const Vec3& position) {
  alSource3f(source, AL_POSITION, position.x, position.y, -position.z);
}

void StartSource(PlayingSound& sound) {
  const SoundSettings& settings = sound.settings;
  alGenSources(1, &sound.source);
  if (alGetError() != AL_NO_ERROR) {  // too many at once: this one stays silent
    sound.source = 0;
    return;
  }
  alSourcei(sound.source, AL_BUFFER, static_cast<ALint>(BufferOf(sound.data, settings.positional)));
  alSourcef(sound.source, AL_GAIN, settings.volume);
  alSourcef(sound.source, AL_PITCH, settings.pitch);
  alSourcei(sound.source, AL_LOOPING, settings.loop);
  alSourcei(sound.source, AL_SOURCE_RELATIVE, !settings.positional);
  alSourcef(sound.source, AL_REFERENCE_DISTANCE, 1);
  alSourcef(sound.source, AL_MAX_DISTANCE, settings.range);
  alSourcef(sound.source, AL_ROLLOFF_FACTOR, settings.positional ? 1 : 0);
  Place(sound.source, settings.positional ? settings.position : Vec3());
  if (!soundsPaused || !settings.pausable) alSourcePlay(sound.source);
}

bool HasEnded(PlayingSound& sound) {
  const bool paused = soundsPaused && sound.settings.pausable;
  if (paused || sound.settings.loop) return false;
  if (sound.source) {
    ALint state = AL_PLAYING;
    alGetSourcei(sound.source, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED;
  }
  sound.left -= Time::RealDelta() * sound.settings.pitch;
  return sound.left <= 0;
}

void End(PlayingSound& sound) {
  if (sound.source) alDeleteSources(1, &sound.source);
}

const bool sweeps = JoinFrame(FramePhase::End, [](World&) {
  std::erase_if(playing, [](PlayingSound& sound) {
    const bool ended = HasEnded(sound);
    if (ended) End(sound);
    return ended;
  });
});

const bool falls = JoinFrame(FramePhase::WorldEnd, [](World&) {
  for (PlayingSound& sound : playing) End(sound);
  playing.clear();
  for (const SoundBuffer& buffer : buffers) alDeleteBuffers(1, &buffer.name);
  buffers.clear();
  soundsPaused = false;
});

}  // namespace

void Sounds::Open() {
  if (soundDevice) return;
  soundDevice = alcOpenDevice(nullptr);
  if (soundDevice) soundContext = alcCreateContext(soundDevice, nullptr);
  if (!soundContext || !alcMakeContextCurrent(soundContext)) {
    LogInfo("No audio device: the game stays silent");
    Close();
    return;
  }
  alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
}

void Sounds::Close() {
  alcMakeContextCurrent(nullptr);
  if (soundContext) alcDestroyContext(soundContext);
  if (soundDevice) alcCloseDevice(soundDevice);
  soundContext = nullptr;
  soundDevice = nullptr;
}

Voice Sounds::Play(std::string_view name, const SoundSettings& settings) {
  std::shared_ptr<SoundData> data = Resources::Load<SoundData>("sounds/" + std::string(name));
  if (!data || data->samples.empty()) return {};
  const float seconds = data->Seconds();
  PlayingSound& sound = playing.emplace_back(PlayingSound{++lastVoice, std::move(data), settings, seconds});
  if (soundContext) StartSource(sound);
  return {sound.id};
}

void Sounds::Stop(Voice voice) {
  if (PlayingSound* sound = Find(voice)) {
    End(*sound);
    playing.erase(playing.begin() + (sound - playing.data()));
  }
}

bool Sounds::IsPlaying(Voice voice) { return Find(voice) != nullptr; }

void Sounds::SetVolume(Voice voice, float volume) {
  PlayingSound* sound = Find(voice);
  if (!sound) return;
  sound->settings.volume = volume;
  if (sound->source) alSourcef(sound->source, AL_GAIN, std::max(volume, 0.0f));
}

void Sounds::SetPitch(Voice voice, float pitch) {
  PlayingSound* sound = Find(voice);
  if (!sound) return;
  sound->settings.pitch = std::max(pitch, 0.01f);
  if (sound->source) alSourcef(sound->source, AL_PITCH, sound->settings.pitch);
}

void Sounds::SetPosition(Voice voice, const Vec3& position) {
  PlayingSound* sound = Find(voice);
  if (!sound) return;
  sound->settings.position = position;
  if (sound->source && sound->settings.positional) Place(sound->source, position);
}

void Sounds::SetListener(const Vec3& position, const Quat& rotation) {
  if (!soundContext) return;
  const Vec3 forward = rotation * Vec3::Forward(), up = rotation * Vec3::Up();
  const ALfloat axes[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
  alListener3f(AL_POSITION, position.x, position.y, -position.z);
  alListenerfv(AL_ORIENTATION, axes);
}

void Sounds::SetMasterVolume(float volume) {
  if (soundContext) alListenerf(AL_GAIN, Clamp01(volume));
}

void Sounds::SetPaused(bool paused) {
  if (paused == std::exchange(soundsPaused, paused)) return;
  for (const PlayingSound& sound : playing) {
    if (!sound.source || !sound.settings.pausable) continue;
    ALint state = AL_STOPPED;  // one that had just ended would start anew
    alGetSourcei(sound.source, AL_SOURCE_STATE, &state);
    if (state != AL_STOPPED) paused ? alSourcePause(sound.source) : alSourcePlay(sound.source);
  }
}

bool Sounds::IsPaused() { return soundsPaused; }

}  // namespace zr
