#pragma once

#include <string>

#include "platform/scene/object.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class ClipPlayer;
class Label;
class RaceGoal;

// A banner with the progress of a campaign race's tricks goal. It stays while the goal is open and goes a while after
// it was reached. In events and daily challenges it is there but has nothing to tell.
class HUDPlayerGoalProgressMessage : public Component {
 public:
  Ref<SceneObject> contentRoot;  // the clips show it
  Ref<Label> txt;
  Ref<ClipPlayer> animation;
  std::string msgFormatInProgress;           // {0} goal, {1} reached, {2} needed
  std::string msgFormatComplete;             // {0} goal
  float showDuration = 3, hideDelay = 0.5f;  // seconds
  std::string animShow, animHide, animUpdate;

  bool IsGoalReached(GoalType type) const;  // it was announced as reached; always where there is no banner
  bool IsBusy() const { return _isBusy; }
  GoalType Showing() const { return _showing; }

  void OnCreated() override { Object().SetActive(IsValidRace()); }
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static bool IsValidRace();
  static const RaceGoal& TricksGoal();
  static bool HoldsUntilTheFinish();  // the goal is met from the start and can only be lost
  static bool IsStartMissed();
  float ShowDuration() const;
  void Validate(bool force);
  void Present();
  void WriteText();

  float _previousValue = 0;
  float _showTimer = -1, _delayTimer = -1;  // seconds left
  bool _isNewsWaiting = false, _isAchieved = false, _isBusy = false;
  GoalType _showing = GoalType::None;
};

}  // namespace zr
