#pragma once

#include <string>

#include "platform/scene/object.h"
#include "schema/enumerations/events.h"

namespace zr {

class Image;
class Label;
class RaceGoal;

// A race's goal with its name, icon and colour, or the reason why the race is locked: ui/leagues/race_goal.
class UIRaceGoal : public Component {
 public:
  void Repaint(const RaceGoal& goal);
  void Repaint(schema::TRaceGoalType type);  // without a description
  void RepaintLocked(const std::string& message);

  static void Describe(FieldTable& table);

 private:
  void Show(const std::string& title, const std::string& iconName);

  Ref<Label> titleLabel, descLabel;
  Ref<Image> icon;
  Ref<Image> bkg;  // may be missing
};

}  // namespace zr
