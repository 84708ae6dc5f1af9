#pragma once

#include <vector>

#include "audio/track/ambient_sounds_manager.h"

namespace zr {

class CarController;

// A trigger volume in which the player hears these kinds of ambience.
class AmbientZoneTrigger : public Component {
 public:
  std::vector<AmbientSoundType> soundTypes;

  void OnStarted() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnCarRelease(CarController& car);
  void SetPlayerInside(bool inside);

  bool _isPlayerInside = false;
};

}  // namespace zr
