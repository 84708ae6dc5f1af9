#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class FormatLabel;
class Image;
class Label;

struct WeeklyChallengeGoalModel {
  bool isCompleted = false;
  std::string iconName, desc;
  int points = 0;
};

// One goal of the weekly challenge with its points. Its layout is ui/results/weekly_goal.
class WeeklyChallengeGoalView : public Component {
 public:
  void Repaint(const WeeklyChallengeGoalModel& model);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _goalIcon;
  Ref<Label> _goalLabel;
  Ref<FormatLabel> _pointsLabel;
  Ref<SceneObject> _completedMark;
  Color _normalTextColor, _completedTextColor;
};

}  // namespace zr
