#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class Label;

// Shows the one icon of a league race's goal, or the events' icon in every other mode.
class RaceGoalIcon : public Component {
 public:
  struct IconData {
    GoalType type = GoalType::None;
    Ref<SceneObject> icon;
    static void Describe(FieldTable& table);
  };

  std::vector<IconData> icons;
  Ref<SceneObject> eventIcon;

  void Setup(GoalType type) const;
  void DeactivateAllIcons() const;

  static void Describe(FieldTable& table);
};

// What the player has achieved towards the race's goal, and what was needed.
class RaceGoalTitleDesc : public Component {
 public:
  Ref<SceneObject> haveRoot, needRoot;
  Ref<Label> haveDesc, haveValue, needDesc, needValue;

  void Repaint() const;

  static void Describe(FieldTable& table);
};

// The head of a result screen: won or lost, the place, the goal's icon and lines, or in an event its goals.
struct ResultTitle {
  struct Head {
    Ref<SceneObject> root;
    Ref<Label> placeTextNumber, placeTextPostfix, title;
    Ref<RaceGoalIcon> icon;
    Ref<RaceGoalTitleDesc> desc;
    std::vector<Ref<Label>> eventDescriptions;  // a line for each goal of an event
    static void Describe(FieldTable& table);
  };

  Head win, lose;
  Ref<Label> titleResults;  // of a knock-out race, which has no winner's or loser's title
  Color colorEventGoalReached, colorEventGoalNotReached;

  void Repaint() const;

  static void Describe(FieldTable& table);

 private:
  static void SetupPlaceText(const Head& head, int place, GoalType type);
  void SetupDescription(const Head& head) const;
  static void SetupTitleText(Label& title, const std::string& key);
};

}  // namespace zr
