#pragma once

#include <functional>
#include <memory>

#include "ui/screens/challenges/daily/daily_challenge_view_model.h"

namespace zr {

class DailyChallengeManager;
class DailyChallengeView;

// Lets the player choose today's race by class and difficulty, and drive it or have it completed for auto race tickets.
// A deep link may bring a RaceData; otherwise the screen opens on the race that was chosen last.
class DailyChallengeScreen : public SimpleScreen<DailyChallengeScreen> {
 public:
  using RaceData = DailyChallengeRaceData;
  using StartRaceData = DailyChallengeStartRaceData;

  static const DailyRacePtr& SelectedDailyChallengeRace();  // null while the screen is closed
  static void SetSelectedDailyChallengeRace(DailyRacePtr race);
  // From a change of cars or the check before a race until the next repaint.
  static bool WaitForCarSelect();
  static void SetWaitForCarSelect(bool waits);

  using SimpleScreen::OnShow;
  void OnShow(bool backNavigation) override;
  void HandleBackPressed(OnComplete onComplete) override;
  void OnPop() override { ClearSelection(); }
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override { ClearSelection(); }
  static void Describe(FieldTable& table);

 private:
  static DailyChallengeManager& DcManager();

  // --- choosing ---
  static void SetSelectedRaceOnShow();
  static void SetSelectedRace(DailyRacePtr race);  // null: the manager's default
  static void ClearSelection();
  void OnNewDay();
  void OnSelectDifficulty(const std::string& raceId);
  void OnSelectClass(schema::CarClass carClass);
  void OnLockedDifficulty() const;
  void OnLockedClass(schema::CarClass carClass) const;
  void OnLockedRace() const;
  void OnLockedAutoRace() const;
  static void GoToCars(bool toWorkshop);
  void OnCollectionBonucesCityInfo() const;
  static void OnCollectionBonucesRewardInfo();
  void OnTimeEnds() { StartRepaintAsync(); }

  // --- racing ---
  bool AcceptRaceClick();
  void OnRace();
  void OnAutoRace();
  static void StartRace(const std::function<void()>& action);
  void ShowAutoRaceResult();
  static void OnAutoRaceAdSuccessShown(std::function<void(const std::vector<std::string>&)> onSuccess,
                                       std::function<void(const std::exception*)> onDone);

  // --- settings ---
  Ref<DailyChallengeView> _view;
  std::shared_ptr<DailyChallengeScreenLocalization> _localization;

  // --- state ---
  DailyChallengeViewModelHelper _viewModelHelper;
  DailyChallengeViewModel _viewModel;
  bool _isTutorial = false;
  RaceClickGuard _raceClicks;
};

}  // namespace zr
