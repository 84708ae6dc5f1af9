#pragma once

#include <string>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

// A film. The game ships none and can't decode any, so only its clock runs. Whoever starts one without a length is told
// at once that it is over.
class VideoPlayer : public Component {
 public:
  float length = 0;  // seconds

  Notification<> onEnd;
  Notification<const std::string&> onError;

  void Play();
  void Stop();  // raises nothing
  void SetPaused(bool paused) { _isPaused = paused; }
  bool IsPlaying() const { return _isPlaying; }  // also while it is paused
  bool IsPaused() const { return _isPaused; }
  float Time() const { return _time; }  // seconds
  void SetTime(float seconds) { _time = seconds; }

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _time = 0;
  bool _isPlaying = false, _isPaused = false;
};

}  // namespace zr
