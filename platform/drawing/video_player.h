#pragma once

#include <string>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

// A film. The game ships none and can't decode any: whoever starts one is told at once that it is over.
class VideoPlayer : public Component {
 public:
  static void Describe(FieldTable&) {}

  Notification<> onEnd;
  Notification<const std::string&> onError;

  void Play() { onEnd.SafetyInvoke(); }
  void Stop() {}  // raises nothing
  void SetPaused(bool) {}
  bool IsPlaying() const { return false; }  // also while it is paused
  float Time() const { return 0; }          // seconds
};

}  // namespace zr
