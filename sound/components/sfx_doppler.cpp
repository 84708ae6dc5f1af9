#include "sound/components/sfx_doppler.h"

#include "foundation/maths/approximately.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/sound/audio_engine.h"
#include "sound/components/sound_event_mono.h"
#include "sound/sound_manager.h"

namespace zr {

Ref<SceneObject> SFXDoppler::Listener() {
  const Ref<SoundManager> manager = SoundManager::Instance();
  return manager && manager->mainListener ? &manager->mainListener->Object() : nullptr;
}

float SFXDoppler::MeasurePitch(float elapsed) {
  const Ref<SceneObject> listener = Listener();
  if (!listener) return 1;
  const Positions now{Object().Position(), listener->Position()};
  Positions last = _last.value_or(now);
  _last = now;
  // A body moves in physics steps, which don't fall evenly on frames, so its positions would make the pitch flutter.
  if (_body && !_body->isKinematic) last.emitter = now.emitter - _body->Velocity() * elapsed;
  const Vec3 toListener = now.listener - now.emitter;
  const float distance = Length(toListener);
  if (Approximately(distance, 0)) return 1;
  // Each is one minus the speed towards the listener's side, as a share of the speed of sound.
  const float ofEmitter =
      Dot(toListener, last.emitter - now.emitter) / (elapsed * distance * speedOfSound) + 1;
  const float ofListener =
      Dot(toListener, last.listener - now.listener) / (elapsed * distance * speedOfSound) + 1;
  // Only a respawn or a cut of the camera is as fast as sound.
  if (std::fabs(ofEmitter - 1) >= 1 || std::fabs(ofListener - 1) >= 1) return _dopplerPitch;
  return Clamp((ofListener / ofEmitter - 1) * dopplerFactor + 1, lowestPitch, highestPitch);
}

void SFXDoppler::OnEnabled() {
  _body = Object().GetInParents<Body>();
  _last.reset();
}

void SFXDoppler::OnFrame() {
  if (!Approximately(Time::Delta(), 0)) _dopplerPitch = MeasurePitch(Time::Delta());
  if (soundObj) soundObj->sound.SetRTPC("DopplerParam", _dopplerPitch);
}

void SFXDoppler::Describe(FieldTable& table) { table.Field("soundObj", &SFXDoppler::soundObj); }
template struct Registered<SFXDoppler>;

}  // namespace zr
