#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class AnchoredRect;
class ClipPlayer;
class Image;
class Label;
class Sprite;

// The bar of an event race, with a flag for each of the event's main goals. A bar for a time or for crashes to avoid
// starts full and shrinks.
class HUDEventRaceProgress : public Component {
 public:
  struct GoalTypeIcon {
    GoalType goalType = GoalType::None;
    std::shared_ptr<Sprite> icon;
    static void Describe(FieldTable& table);
  };

  Ref<Image> bar, icon;
  Ref<AnchoredRect> flagProto;  // with an image and a clip player; placed from the middle of the bar
  std::string flagActivateAnim, flagDeactivateAnim;
  std::vector<GoalTypeIcon> goalTypeIcons;
  Color completedColor;          // of flags whose rewards are used up
  float flagsPositionShift = 0;  // canvas units

  // Where the flags stand, 0 to 1: where the bar is when the goal's value is reached. The least value takes the start
  // share of the bar's way. If all values are equal they stand at its end.
  static std::vector<float> FlagPlaces(const std::vector<float>& values, float startShare, bool isShrinking);

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  struct Flag {
    Ref<ClipPlayer> anim;
    float progress = 0;
    bool isPassed = false;
  };

  void AddFlag(float place, bool isCompleted);

  std::vector<Flag> _flags;  // but for the completed ones
  bool _filledAtStart = false;
  bool _isSetUp = false;  // the race has a main goal that a bar can show
};

// The goal of a daily challenge, such as the time to beat.
class HUDDailyChallengeRaceView : public Component {
 public:
  Ref<Label> goalLabel;
  std::string msgFormatTime;  // a key; {0} is the time

  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
