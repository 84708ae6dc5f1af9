#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/settings/race_kinds.h"
#include "platform/scene/object.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class Animator;
class Image;
class Label;
class Participant;
class RaceGoalIcon;
class Sprite;

// The banner at the end of the player's race: the place, or the goal's icon with the verdict.
class HUDRaceEnd : public Component {
 public:
  // All labels of one list show the same text.
  std::vector<Ref<Label>> titleLabels, placeLabels, placePostfixLabels, reasonLabels;
  std::string finishReachedText = "The finish line ends the race", timeOutText = "A team's time has run out";
  std::vector<Ref<RaceGoalIcon>> icons;
  Ref<Animator> animator;

  void Show() { StartRoutine(ShowAfterFrameDelay()); }

  // The result covers the HUD, and says it all. The banner would come back for a moment when the player leaves it.
  void OnDisabled() override { Object().SetActive(false); }

  static void Describe(FieldTable& table);

 private:
  Routine ShowAfterFrameDelay();  // the result is settled by then
  void ShowForLeague() const;
  std::string ReasonText() const;  // only where a race has two ways to end
  static bool IsRaceForPlaces();   // outside the leagues
  void ShowTutorial() const;
  void ShowWithResultPosition() const;
  void ShowWithPosition(int place) const;
  void ShowWithIcon(GoalType type, bool isWon) const;
};

// A banner that names the condition that ended the race, with the place.
class HUDRaceEndCondition : public Component {
 public:
  struct RaceEndReasonText {
    RaceEndType raceEndType = RaceEndType::ReachFinish;
    std::string reasonText, fontAsset;
    static void Describe(FieldTable& table);
  };

  Ref<Label> textLabel, cupsLabel, placeLabel, reasonLabel;
  Ref<Image> cups;
  std::shared_ptr<Sprite> buleGlowCups, redGlowCups;
  Ref<Animator> animator;
  std::vector<RaceEndReasonText> raceEndReasonTexts;

  void OnBeforePlayerRaceEnd() const;
  void OnRaceEndByCondition(Participant& participant, RaceEndType reason,
                            const std::string& reasonText) const;

  static void Describe(FieldTable& table);
};

}  // namespace zr
