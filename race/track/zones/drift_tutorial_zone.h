#pragma once

#include <optional>

#include "platform/scene/object.h"

namespace zr {

struct CarClientInput;

// A trigger of the tutorial's track that teaches drifting. When the player's car drives in, time slows down and the brake
// buttons light up, until the player holds a swipe down or has waited too long. It acts once. All its times are real
// seconds.
class DriftTutorialZone : public Component {
 public:
  // --- settings ---
  float slowMoFadeDurationSeconds = 1;         // into the slow motion, and out of it
  float slowMoValue = 0.01f;                   // the lowest time scale
  float slowMoDuration = 5;                    // at most
  float uiAccentDelaySeconds = 0.2f;           // until the brake buttons light up
  float deactivateTapDurationSecconds = 0.1f;  // for which the swipe has to be held

  void OnStarted() override;
  void OnTriggerEnter(Collider& other) override { OnTriggerStay(other); }
  void OnTriggerStay(Collider& other) override;
  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  enum class Phase { Waiting, Slowing, Recovering, Done };

  void WaitForSwipe(const CarClientInput& input, float dt);
  void UpdateTimeScale(float dt);

  Phase _phase = Phase::Waiting;
  float _fadeLeft = 0;  // the fade's duration at normal speed, 0 at the slowest
  float _slowMoLeft = 0;
  std::optional<float> _tapLeft;            // while the swipe is held
  std::optional<float> _uiAccentDelayLeft;  // until the buttons light up
};

}  // namespace zr
