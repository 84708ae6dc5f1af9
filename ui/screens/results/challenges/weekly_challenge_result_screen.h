#pragma once

#include "ui/screens/results/challenges/challenge_result_screen.h"
#include "ui/screens/results/challenges/weekly_challenge_result_model.h"

namespace zr {

class WeeklyChallengeResultView;

// The end of a weekly challenge's race, once the game server has answered its report. The player taps through the pages
// of a win: the week's score, the rewards and the goals. A loss shows the goals at once.
class WeeklyChallengeResultScreen : public ChallengeResultScreen<WeeklyChallengeResultScreen> {
 public:
  // For WeeklyChallengeManager's started race.
  static Ref<WeeklyChallengeResultScreen> Open() { return OpenAsync(); }
  static void Show() { Open(); }

  void OnShop();
  void OnRestart();
  void OnNext();

  using BaseScreen::OnShow;
  void OnShow() override;
  void OnHide() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  static bool ReturnsToChallenge();
  void ExitScreen() { ReturnsToChallenge() ? GoToWeeklyChallengeScreen() : GoToGarageScreen(); }
  void GoToWeeklyChallengeScreen() { LeaveForGarage("WeeklyChallengeScreen"); }
  void GoToGarageScreen() { LeaveForGarage(); }
  void GoToShop() { LeaveForGarage("ShopScreenWithTabs"); }
  void GoToShopWithReturnToWeeklyChallengeScreen();
  void OnBackKey() override { OnNext(); }
  void OnAdSuccessShown(AdsManager::Done done) override;

  Ref<WeeklyChallengeResultView> _view;

  WeeklyChallengeResultModelHelper _viewModelHelper;
  WeeklyChallengeResultModel _viewModel;
  GameEventPtr _race;
};

}  // namespace zr
