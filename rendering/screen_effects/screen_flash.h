#pragma once

#include <memory>
#include <vector>

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class SoundData;

// Adds a colour to the whole picture for a moment, with a sound. Its owner advances it.
class ScreenFlash : public Component {
 public:
  Curve alphaCurve;           // strength over seconds
  float animationLength = 0;  // seconds
  Color color;
  bool loop = false;
  std::vector<std::shared_ptr<SoundData>> sounds;  // one of them is played

  void Play();
  void PlaySounds();
  void ManualUpdate(float delta);

  void OnCreated() override { _play = loop = false; }
  static void Describe(FieldTable& table);

 private:
  void Show(float time) const;

  bool _play = false;  // wanted; an animation may key it
  bool _isPlaying = false;
  float _time = 0;  // seconds
};

}  // namespace zr
