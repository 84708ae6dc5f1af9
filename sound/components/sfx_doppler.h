#pragma once

#include <optional>

#include "platform/scene/object.h"

namespace zr {

class Body;
class SoundEventMono;

// Works out a Doppler pitch for its object from how it and the listener have moved since the last frame.
class SFXDoppler : public Component {
 public:
  static constexpr float speedOfSound = 343.3f;  // metres per second
  static constexpr float dopplerFactor = 1.2f;   // exaggerates the shift
  static constexpr float lowestPitch = 0.25f, highestPitch = 4;

  Ref<SoundEventMono> soundObj;  // when set, its sound gets the pitch as "DopplerParam"

  float DopplerPitch() const { return _dopplerPitch; }
  static Ref<SceneObject> Listener();

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  struct Positions {
    Vec3 emitter, listener;
  };

  float MeasurePitch(float elapsed);

  Ref<Body> _body;
  std::optional<Positions> _last;
  float _dopplerPitch = 1;
};

}  // namespace zr
