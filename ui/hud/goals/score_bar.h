#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Animator;
class Label;
class Participant;
class Slider;
struct PowerUpData;

// A mark on the score bar that lights up when the score has passed it.
class HUDScoreLeftMarker : public Component {
 public:
  Ref<Label> text;
  Ref<Animator> anim;

  void Setup(int reward, Vec2 position) const;
  void Activate(bool state, bool playAnimation) const;

  static void Describe(FieldTable& table);
};

// The score against its target in score and takedown races.
class HUDScoreLeft : public Component {
 public:
  struct MarkData {
    int scorePercents = 0;  // of the target
    Ref<HUDScoreLeftMarker> marker;
    static void Describe(FieldTable& table);
  };

  Ref<Label> pointsText;
  Ref<Slider> sliderNegative, sliderPositive;  // below and above the minimum; each hides its first child at 0
  std::vector<MarkData> marks;
  std::string format;  // {0} score, {1} target; empty: the label's first text

  void UpdateViewForScore(int score) const;
  void UpdateView(int count, int minimum, int maximum, bool playAnimation) const;
  // For a race for coins: whoever runs one subscribes it.
  void OnCollectPowerUp(Participant& participant, const PowerUpData& data) const;
  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
