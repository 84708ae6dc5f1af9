#include "platform/sound/sound.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <future>
#include <thread>
#include <utility>

#include <fcntl.h>
#include <unistd.h>

#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/frame.h"
#include "platform/sound/openal.h"
#include "platform/sound/sound_data.h"

namespace zr {
namespace {

constexpr int recorderRate = 44100;
constexpr float lowestPitch = 0.01f;
// A placed sound is at full volume up to a share of its range, and at least as far as the camera is from the player's car.
constexpr float fullVolumeShare = 1 / 12.0f, leastFullVolumeDistance = 7;  // metres
// A stream is decoded three seconds ahead, so that music goes on while a scene loads.
constexpr size_t streamPieces = 12, streamPieceFrames = 11025;
// A pile-up at full volume must not clip.
constexpr ALCint limited[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};

struct PlayingSound {
  uint32_t id;
  std::shared_ptr<SoundData> data;
  SoundSettings settings;
  float time;  // seconds into the sound; what ends it while there is no device
  bool paused = false;
  ALuint source = 0;
  std::unique_ptr<SoundStream> stream;
  std::array<ALuint, streamPieces> pieces{};  // the buffers of the stream
};

struct SoundBuffer {
  std::shared_ptr<SoundData> data;
  bool mono;  // heard from a place: OpenAL places only sounds of one channel
  ALuint name;
};

struct SoundOutput {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
};

// The device outlives worlds; the voices and buffers end with each.
SoundOutput output;
std::future<SoundOutput> nextOutput;  // valid while a lost device is being replaced
std::optional<std::vector<int16_t>> recording;
double unrecordedFrames = 0;
std::vector<PlayingSound> playing;
std::vector<SoundBuffer> buffers;
uint32_t lastVoice = 0;
bool soundsPaused = false;
Vec3 listenerPosition;

PlayingSound* Find(Voice voice) {
  const auto found = std::ranges::lower_bound(playing, voice.id, {}, &PlayingSound::id);
  return found != playing.end() && found->id == voice.id ? &*found : nullptr;
}

int ChannelsOf(const PlayingSound& sound) { return sound.settings.positional ? 1 : sound.data->channels; }

void Upload(ALuint buffer, std::span<const int16_t> samples, int channels, int rate) {
  alBufferData(buffer, channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
               static_cast<ALsizei>(samples.size_bytes()), rate);
}

ALuint BufferOf(const PlayingSound& sound) {
  const SoundData& data = *sound.data;
  const bool mono = ChannelsOf(sound) < data.channels;
  for (const SoundBuffer& buffer : buffers)
    if (buffer.data == sound.data && buffer.mono == mono) return buffer.name;
  ALuint name = 0;
  alGenBuffers(1, &name);
  if (mono)
    Upload(name, data.ToMono().samples, 1, data.rate);
  else
    Upload(name, data.samples, data.channels, data.rate);
  buffers.push_back({sound.data, mono, name});
  return name;
}

void QueuePiece(PlayingSound& sound, ALuint buffer) {
  std::array<int16_t, streamPieceFrames * 2> place;
  const std::span piece(place.data(), streamPieceFrames * static_cast<size_t>(ChannelsOf(sound)));
  const size_t count = sound.stream->Read(piece);
  if (count == 0) return;
  Upload(buffer, piece.first(count), ChannelsOf(sound), sound.data->rate);
  alSourceQueueBuffers(sound.source, 1, &buffer);
}

ALint SourceValue(const PlayingSound& sound, ALenum name) {
  ALint value = 0;
  alGetSourcei(sound.source, name, &value);
  return value;
}

void Refill(PlayingSound& sound) {
  const bool ranDry = SourceValue(sound, AL_SOURCE_STATE) == AL_STOPPED;
  for (int played = SourceValue(sound, AL_BUFFERS_PROCESSED); played > 0; played--) {
    ALuint buffer = 0;
    alSourceUnqueueBuffers(sound.source, 1, &buffer);
    QueuePiece(sound, buffer);
  }
  if (ranDry && SourceValue(sound, AL_BUFFERS_QUEUED) > 0) alSourcePlay(sound.source);
}

// Beyond that it falls off with the inverse of its distance, and to nothing at its range. OpenAL is right-handed.
void ApplyVolumeAndPlace(const PlayingSound& sound) {
  const SoundSettings& settings = sound.settings;
  float gain = std::max(settings.volume, 0.0f);
  if (settings.positional) {
    const float distance = Distance(settings.position, listenerPosition);
    const float fullVolumeDistance = std::max(settings.range * fullVolumeShare, leastFullVolumeDistance);
    gain *= fullVolumeDistance / std::max(distance, fullVolumeDistance) *
            InverseLerp(settings.range, settings.range / 2, distance);
    alSource3f(sound.source, AL_POSITION, settings.position.x, settings.position.y, -settings.position.z);
  }
  alSourcef(sound.source, AL_GAIN, gain);
}

void ApplyPause(const PlayingSound& sound) {
  // One that has just ended would start anew.
  if (!sound.source || SourceValue(sound, AL_SOURCE_STATE) == AL_STOPPED) return;
  if (soundsPaused || sound.paused)
    alSourcePause(sound.source);
  else if (SourceValue(sound, AL_SOURCE_STATE) != AL_PLAYING)
    alSourcePlay(sound.source);
}

void StartSource(PlayingSound& sound) {
  const SoundSettings& settings = sound.settings;
  alGetError();
  alGenSources(1, &sound.source);
  if (alGetError() != AL_NO_ERROR) {  // too many at once: this one stays silent
    sound.source = 0;
    return;
  }
  if (sound.data->IsStreamed()) {
    sound.stream = std::make_unique<SoundStream>(sound.data, sound.time, settings.loop, ChannelsOf(sound));
    alGenBuffers(streamPieces, sound.pieces.data());
    for (ALuint buffer : sound.pieces) QueuePiece(sound, buffer);
  } else {
    alSourcei(sound.source, AL_BUFFER, static_cast<ALint>(BufferOf(sound)));
    alSourcei(sound.source, AL_LOOPING, settings.loop);
    alSourcef(sound.source, AL_SEC_OFFSET, sound.time);
  }
  alSourcef(sound.source, AL_PITCH, std::max(settings.pitch, lowestPitch));
  alSourcei(sound.source, AL_SOURCE_RELATIVE, !settings.positional);
  ApplyVolumeAndPlace(sound);
  ApplyPause(sound);
}

// Returns whether the sound goes on.
bool Advance(PlayingSound& sound) {
  if (soundsPaused || sound.paused) return true;
  sound.time += Time::RealDelta() * sound.settings.pitch;
  if (sound.settings.loop) sound.time = std::fmod(sound.time, sound.data->Seconds());
  if (!sound.source) return sound.time < sound.data->Seconds();
  if (sound.stream) Refill(sound);
  ApplyVolumeAndPlace(sound);
  return SourceValue(sound, AL_SOURCE_STATE) != AL_STOPPED;
}

void End(PlayingSound& sound) {
  if (sound.source) alDeleteSources(1, &sound.source);
  if (sound.stream) alDeleteBuffers(streamPieces, sound.pieces.data());
}

void EndAllVoices() {
  for (PlayingSound& sound : playing) End(sound);
  playing.clear();
  for (const SoundBuffer& buffer : buffers) alDeleteBuffers(1, &buffer.name);
  buffers.clear();
  soundsPaused = false;
}

void RecordFrame() {
  unrecordedFrames += static_cast<double>(Time::RealDelta()) * recorderRate;
  const int frames = ToInteger<int>(unrecordedFrames);
  unrecordedFrames -= frames;
  const size_t end = recording->size();
  recording->resize(end + 2 * static_cast<size_t>(frames));
  if (frames > 0) alcRenderSamplesSOFT(output.device, recording->data() + end, frames);
}

SoundOutput OpenOutput(ALCdevice* device, const ALCint* attributes) {
  return {device, device ? alcCreateContext(device, attributes) : nullptr};
}

void CloseOutput() {
  if (output.context) alcMakeContextCurrent(nullptr), alcDestroyContext(output.context);
  if (output.device) alcCloseDevice(output.device);
  output = {};
}

bool UseOutput(const SoundOutput& opened) {
  output = opened;
  if (!output.context || !alcMakeContextCurrent(output.context)) {
    CloseOutput();
    return false;
  }
  alDistanceModel(AL_NONE);
  return true;
}

// The headphones were unplugged, or the sound server has ended. All sources have stopped then.
bool IsOutputLost() {
  ALCint isConnected = ALC_TRUE;
  if (output.device) alcGetIntegerv(output.device, ALC_CONNECTED, 1, &isConnected);
  return !isConnected;
}

// Sounds go on unheard until there is a device again. A thread of its own opens it, because a sound server that hangs holds
// it up for half a minute, which neither a frame nor the end of the game may wait for.
void ReplaceLostOutput() {
  if (IsOutputLost()) {
    for (PlayingSound& sound : playing) sound.source = 0, sound.stream.reset();
    buffers.clear();
    CloseOutput();
  } else if (!nextOutput.valid() ||
             nextOutput.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
    return;
  } else if (UseOutput(nextOutput.get())) {
    for (PlayingSound& sound : playing) StartSource(sound);
    return;
  }
  std::packaged_task<SoundOutput()> open([] {
    const SoundOutput opened = OpenOutput(alcOpenDevice(nullptr), limited);
    if (!opened.context) std::this_thread::sleep_for(std::chrono::seconds(2));
    return opened;
  });
  nextOutput = open.get_future();
  std::thread(std::move(open)).detach();
}

const bool sweeps = JoinFrame(FramePhase::End, [](World&) {
  std::erase_if(playing, [](PlayingSound& sound) {
    const bool goesOn = Advance(sound) || IsOutputLost();
    if (!goesOn) End(sound);
    return !goesOn;
  });
  std::erase_if(buffers, [](const SoundBuffer& buffer) {
    const bool isUnused = buffer.data.use_count() == 1;
    if (isUnused) alDeleteBuffers(1, &buffer.name);
    return isUnused;
  });
  if (recording) RecordFrame();
  ReplaceLostOutput();
});

const bool falls = JoinFrame(FramePhase::WorldEnd, [](World&) { EndAllVoices(); });

// The system's audio libraries print to the error stream about every device that they fail to open.
ALCdevice* OpenDeviceQuietly() {
  alcMakeContextCurrent(nullptr);  // throws where the library is missing, which the player has to read
  const int errors = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY);
  if (errors >= 0) dup2(nowhere, STDERR_FILENO);
  ALCdevice* device = alcOpenDevice(nullptr);
  dup2(errors, STDERR_FILENO);
  close(errors), close(nowhere);
  return device;
}

bool UseDevice(ALCdevice* device, const ALCint* attributes) {
  const bool isOpen = UseOutput(OpenOutput(device, attributes));
  if (!isOpen) LogWarning("No audio device: the game stays silent");
  return isOpen;
}

}  // namespace

void Sounds::Open() {
  if (output.device) return;
  // The library finds content/sounds/alsoft.conf there and reads it before the player's own, which has the last word.
  const char* folders = std::getenv("XDG_CONFIG_DIRS");
  setenv("XDG_CONFIG_DIRS",
         Format("{0}:{1}", folders && *folders ? folders : "/etc/xdg",
                std::filesystem::absolute("content/sounds").string())
             .c_str(),
         1);
  setenv("ALSOFT_LOGLEVEL", "0", 0);  // or each attempt to replace a lost device would be printed
  UseDevice(OpenDeviceQuietly(), limited);
}

void Sounds::OpenRecorder() {
  if (output.device) return;
  constexpr ALCint form[] = {ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT,
                             ALC_FORMAT_TYPE_SOFT,
                             ALC_SHORT_SOFT,
                             ALC_FREQUENCY,
                             recorderRate,
                             0};
  if (UseDevice(alcLoopbackOpenDeviceSOFT(nullptr), form)) recording.emplace();
}

SoundData Sounds::TakeRecording() {
  SoundData taken;
  taken.rate = recorderRate;
  taken.channels = 2;
  if (recording) taken.samples = std::exchange(*recording, {});
  return taken;
}

void Sounds::Close() {
  EndAllVoices();
  // One that is just being opened should be closed too, but its thread may hang.
  if (nextOutput.valid() && nextOutput.wait_for(std::chrono::milliseconds(300)) == std::future_status::ready)
    UseOutput(nextOutput.get());
  nextOutput = {};
  CloseOutput();
  recording.reset();
}

Voice Sounds::Play(std::string_view name, const SoundSettings& settings) {
  return Play(Resources::Load<SoundData>("sounds/" + std::string(name)), settings);
}

Voice Sounds::Play(std::shared_ptr<SoundData> data, const SoundSettings& settings) {
  if (!data || data->Seconds() <= settings.start) return {};
  if (soundsPaused && !settings.loop && !data->IsStreamed())
    return {};  // it would be heard when it is long past
  PlayingSound& sound =
      playing.emplace_back(PlayingSound{++lastVoice, std::move(data), settings, settings.start});
  if (output.context) StartSource(sound);
  return {sound.id};
}

void Sounds::Stop(Voice voice) {
  if (PlayingSound* sound = Find(voice)) {
    End(*sound);
    playing.erase(playing.begin() + (sound - playing.data()));
  }
}

bool Sounds::IsPlaying(Voice voice) { return Find(voice) != nullptr; }

float Sounds::PlayPosition(Voice voice) {
  const PlayingSound* sound = Find(voice);
  return sound ? sound->time : 0;
}

void Sounds::SetPaused(Voice voice, bool paused) {
  PlayingSound* sound = Find(voice);
  if (sound && std::exchange(sound->paused, paused) != paused) ApplyPause(*sound);
}

// Volume and place reach the device at the end of the frame, when the listener has moved too.
void Sounds::SetVolume(Voice voice, float volume) {
  if (PlayingSound* sound = Find(voice)) sound->settings.volume = volume;
}

void Sounds::SetPosition(Voice voice, const Vec3& position) {
  if (PlayingSound* sound = Find(voice)) sound->settings.position = position;
}

void Sounds::SetPitch(Voice voice, float pitch) {
  PlayingSound* sound = Find(voice);
  if (!sound) return;
  sound->settings.pitch = std::max(pitch, lowestPitch);
  if (sound->source) alSourcef(sound->source, AL_PITCH, sound->settings.pitch);
}

void Sounds::SetListener(const Vec3& position, const Quat& rotation) {
  listenerPosition = position;
  if (!output.context) return;
  const Vec3 forward = rotation * Vec3::Forward(), up = rotation * Vec3::Up();
  const ALfloat axes[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
  alListener3f(AL_POSITION, position.x, position.y, -position.z);
  alListenerfv(AL_ORIENTATION, axes);
}

void Sounds::SetPaused(bool paused) {
  if (paused == std::exchange(soundsPaused, paused)) return;
  for (const PlayingSound& sound : playing) ApplyPause(sound);
}

bool Sounds::IsPaused() { return soundsPaused; }

}  // namespace zr
