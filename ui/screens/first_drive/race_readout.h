#pragma once

#include "platform/scene/object.h"

namespace zr {

class Label;

// Shows countdown, place, time, goal and speed of a race in plain texts, and at its end the standings. The back key
// returns to the garage, and after the finish so does a touch. Stands in a race scene until the HUD and the result
// screens take over.
class RaceReadout : public Component {
 public:
  Ref<Label> countdownText, placeText, timeText, goalText, speedText, standingsText;

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void ShowRace() const;

  bool _isFinished = false, _isLeaving = false;
};

}  // namespace zr
