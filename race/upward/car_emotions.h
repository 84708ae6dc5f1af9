#pragma once

#include "foundation/upward.h"

namespace zr {

class Participant;

// The emotions that the HUD shows above the cars of bots.
class CarEmotions {
 public:
  enum class Situation {
    GettingDamageFromOpponent = 0,
    MakingDamageToOpponent = 5,
    CarDestruction = 10,
    CompetitionStart = 15,
    CompetitionWin = 20,
    CompetitionFinishOnPodium = 25,
    CompetitionFinishInMiddle = 30,
    CompetitionFinishInBottom = 35,
    GettingCoin = 40,
    GettingSpeedBoost = 45,
    GettingCoinInCollectCoinsCompetition = 50
  };

  class Absent;
  virtual ~CarEmotions() = default;
  // Nothing for one without a display.
  virtual void ActivateEmotion(Participant& bot, Situation situation) = 0;
  // One that a player has chosen; `emotion` is an EmotionType, and any other number is ignored.
  virtual void ShowEmotion(Participant& racer, int emotion, bool interruptible) = 0;
  virtual bool HasDisplay(const Participant& racer) const = 0;
};

class CarEmotions::Absent : public CarEmotions {
  void ActivateEmotion(Participant&, Situation) override {}
  void ShowEmotion(Participant&, int, bool) override {}
  bool HasDisplay(const Participant&) const override { return false; }
};

}  // namespace zr
