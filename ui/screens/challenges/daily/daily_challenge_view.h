/*
 * Holds the widgets of the daily challenge and reports taps through Actions, leaving the decisions
 * to whoever supplies them. Init takes the callbacks, then Repaint may be called as often as the
 * model changes. The selected card outlasts a repaint, so that enabling the view can scroll to it
 * again.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/challenges/daily/daily_challenge_view_model.h"

namespace zr {

class ContentDisabler;
class ScrollView;
class ToggleBase;

class DailyChallengeView : public ChallengeView {
 public:
  struct Actions {
    RaceInfoPlayerCarView::GoToCars goToCars;
    Action onCollectionBonucesCityInfo, onLockedDifficulty;
    std::function<void(const std::string& raceId)> onSelectDifficulty;
    Action onCollectionBonucesRewardInfo, onTimeEnds;
    std::function<void(schema::CarClass)> onLockedClass, onSelectClass;
    Action onLockedRace, onRace, onLockedAutoRace, onAutoRace;
  };

  // A class shows its toggle while it can be raced, and its button on other days.
  struct ClassButtonData {
    schema::CarClass carClass = schema::CarClass::None;
    Ref<Button> button;
    Ref<ToggleBase> toggle;

    static void Describe(FieldTable& table);
  };

  void Init(Actions actions);
  void Repaint(const DailyChallengeViewModel& model);
  // A repaint of an inactive view starts no scrolling, so it is done here. Before the first
  // repaint there is no selected card and nothing starts.
  void OnEnabled() override { StartScrolling(); }

  static void Describe(FieldTable& table);

 private:
  void RepaintDifficulties(const std::vector<DifficultyViewModel>& rows);
  void StartScrolling();
  Routine ScrollToSelected();
  void RepaintClassButtons(const DailyChallengeViewModel& model);

  // --- settings ---
  Ref<Label> _carClassLabel;
  Ref<ContentDisabler> _tutorialContentDisabler;  // may be missing
  Ref<DailyChallangeDifficultyView> _difficultyViewProto;
  Ref<ScrollView> _difficultiesScroll;
  std::vector<ClassButtonData> _classButtons;
  Ref<FormatLabel> _infoPopupLabel, _autoTicketsLabel;
  Ref<Button> _autoRaceButton, _lockedAutoRaceButton;

  // --- state ---
  UIPool<DailyChallangeDifficultyView> _difficultyViewPool;
  Actions _actions;
  // One of the pool's cards, set by RepaintDifficulties.
  Ref<AnchoredRect> _selectedCard;
  // Kept so that a new scroll can stop the one still running.
  Routine _scrolling;
};

}  // namespace zr
