#pragma once

#include <memory>

#include "ui/screens/results/challenges/challenge_result_screen.h"
#include "ui/screens/results/challenges/daily_challenge_result_model.h"

namespace zr {

class DailyChallengeResultView;

// The end of a daily challenge's race, once the game server has answered its report. A win shows the rewards and offers
// to triple them for an ad; a loss shows the goal and offers a restart.
class DailyChallengeResultScreen : public ChallengeResultScreen<DailyChallengeResultScreen> {
 public:
  static void Open() { OpenAsync(); }  // for DailyChallengeManager's current race

  void OnShop() { LeaveForGarage("ShopScreenWithTabs"); }
  void OnRestart();
  void ReturnToDailyChallengeScreenInGarage();
  void SkipAdForTripleBonus();

  using BaseScreen::OnShow;
  void OnShow() override;
  void OnHide() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override { ReturnToDailyChallengeScreenInGarage(); }
  void OnAdSuccessShown(AdsManager::Done done) override;
  void ProcessTripleRewardResponse(const AdReply& response);

  // --- settings ---
  Ref<DailyChallengeResultView> _view;
  std::shared_ptr<RaceResultLocaleData> _raceResultLocaleData;

  // --- state ---
  DailyChallengeResultViewModelHelper _viewModelHelper;
  DailyChallengeResultViewModel _viewModel;
  DailyRacePtr _dcRace;
};

}  // namespace zr
