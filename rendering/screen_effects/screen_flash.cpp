#include "rendering/screen_effects/screen_flash.h"

#include <utility>

#include "platform/drawing/meshes/mesh.h"
#include "platform/maths/random.h"
#include "platform/sound/audio_source.h"
#include "rendering/post/post_processor.h"

namespace zr {

template struct Registered<ScreenFlash>;

void ScreenFlash::Play() {
  _play = true;
  PlaySounds();
}

void ScreenFlash::PlaySounds() {
  if (sounds.empty()) return;
  // Sounds may overlap, so each gets a source of its own; one that has played out is used again.
  const std::vector<Ref<AudioSource>> sources = Object().GetAll<AudioSource>();
  const auto idle =
      std::ranges::find_if(sources, [](const Ref<AudioSource>& source) { return !source->IsPlaying(); });
  AudioSource& source = idle == sources.end() ? Object().Add<AudioSource>() : **idle;
  source.clip = sounds[Random::Shared().Range(0, static_cast<int>(sounds.size()))];
  source.volume = source.pitch = 1;
  source.Play();
}

void ScreenFlash::ManualUpdate(float delta) {
  const bool wasPlaying = std::exchange(_isPlaying, _play);
  if (!_play) return;
  _time = wasPlaying ? _time + delta : 0;
  // A slow frame that passes the end still shows the end, or the tint would stay on the screen.
  Show(std::min(_time, animationLength));
  if (_time <= animationLength) return;
  _isPlaying = false;
  _play = loop;
}

void ScreenFlash::Show(float time) const {
  if (!PostProcessor::Instance() || alphaCurve.Keys().empty()) return;
  const float strength = alphaCurve.Evaluate(time);
  PostProcessor::Instance()->Context().additiveLayerColor =
      Tinted(color, {strength, strength, strength, strength});
}

void ScreenFlash::Describe(FieldTable& table) {
  table.Field("_alphaCurve", &ScreenFlash::alphaCurve);
  table.Field("_animationLength", &ScreenFlash::animationLength).Field("_color", &ScreenFlash::color);
  table.Field("_play", &ScreenFlash::_play).Field("_loop", &ScreenFlash::loop);
  table.Field("_sounds", &ScreenFlash::sounds);
}

}  // namespace zr
