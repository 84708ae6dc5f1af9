#pragma once

#include <memory>
#include <string>

#include "platform/scene/object.h"

namespace zr {

class Label;

// The seconds until the player's destroyed car comes back; never negative.
class IRespawnTimer {
 public:
  virtual ~IRespawnTimer() = default;
  virtual void Start() = 0;
  virtual float Value() = 0;  // asked once a frame
};

struct RespawnTimerFactory {
  // On a client the value glides towards the race server's, so that it doesn't jump with every state that arrives.
  static std::unique_ptr<IRespawnTimer> Create();
};

// Counts down to the respawn, from the moment at which it is shown.
class HUDRespawnTimer : public Component {
 public:
  Ref<Label> text;  // its first text is the key of the format; {0} is the time

  void OnCreated() override;
  void OnEnabled() override { StartTimer(); }
  void StartTimer();

  static void Describe(FieldTable& table);

 private:
  Routine UpdateTimer();

  std::string _timerFormat;
  std::unique_ptr<IRespawnTimer> _respawnTimer;
};

}  // namespace zr
