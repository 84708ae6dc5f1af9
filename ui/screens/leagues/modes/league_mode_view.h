/*
 * Declares a tile that its owner sets up once with Init and then repaints from descriptions, while
 * two callbacks carry taps and timeouts back.
 */
#pragma once

#include <functional>
#include <memory>

#include "ui/screens/leagues/modes/league_mode_screen.h"

namespace zr {

class Image;
class Sprite;
class UIGrayscale;
class UIRaceGoal;
class UITimer;

// The tile of one league slot: ui/leagues/mode_tile.
class LeagueModeView : public Component {
 public:
  using Desc = LeagueModeScreen::ModeSlotDesc;

  // Call this before the first Repaint, which hands the timeout callback to the timer as it is at
  // that moment.
  void Init(std::function<void(const Desc&)> onPress, std::function<void()> onTimeout);
  // Passing the same description twice paints without the unlock or collection animation. The
  // routine does not wait for an unlock animation that it has started.
  Routine Repaint(Desc desc, Desc prevDesc);  // animates what has changed between the two

  void SetState(LeagueModeScreen::LockReason locked);
  void CheckNotification(const Desc& desc);
  Routine LoadRaceModeIcon(Desc desc);
  // Ends after onLoaded has run, so the caller can use the result right after the wait.
  static Routine LoadRaceModeIcon(std::string iconName,
                                  std::function<void(std::shared_ptr<Sprite>)> onLoaded);
  Routine PlayUnlockAnimationAsync();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintReward(const Desc& desc, const Desc& prevDesc);

  // --- settings ---
  Ref<Button> button;
  Ref<UITimer> timer;
  Ref<UIRaceGoal> raceGoalView;
  Ref<Image> imageContainer;
  Ref<SceneObject> TimerObject, rewardState;
  Ref<UIGrayscale> grayscale;
  Ref<Animator> animator;
  Ref<SceneObject> _notification, soloOrTeam;
  Ref<Label> soloOrTeamLabel;
  float delayBeforeUnlockAnimation = 0.5f;           // seconds
  std::string soloText = "Solo", teamText = "Team";  // text keys

  // --- state ---
  Desc _desc;
  std::function<void(const Desc&)> _onPress;
  std::function<void()> _onTimeout;
};

}  // namespace zr
