#pragma once

#include <memory>
#include <string>

#include "services/ads/ads_manager.h"
#include "ui/screens/campaign/result/campaign_result_view_model.h"
#include "ui/screens/results/common/race_result_screen.h"

namespace zr {

class CampaignResultScreenView;

// The end of a campaign race, after the game server has answered its report. A won race shows its stars and then its
// rewards page by page; a lost one shows its goals and offers a restart.
class CampaignResultScreen : public RaceResultScreen<CampaignResultScreen>, public IMultiFrameScreen {
 public:
  static void Open();  // for CampaignManager's current race

  std::string CurrentTabName() const override;

  void OnClickNext() { RepaintNextRewardsOrExit(); }
  void OnAdShow() { SetAcceptInput(false); }
  void OnAdShown(const AdVideoResult&) { SetAcceptInput(true); }
  void OnAdSuccessShown(AdsManager::Done done);
  void OnAdCancel() { RepaintNextRewardsOrExit(); }
  void OnFailContinue() { ExitScreen(); }
  void OnFailRestart();
  void OnFailShop();
  void OnFailUpgrade();
  void OnOfferShop(schema::TOfferType offerType);

  void OnDisabled() override;
  void OnFrame() override {}  // its layout fits every shape of display as it is
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override {}  // only popups above it are closed
  Routine RepaintCurrent();
  Routine GoOnByItself();  // from a page that only tells of a prize
  void RepaintNextRewardsOrExit();
  void ExitScreen();
  static void GoToGarageStartRace();

  // --- settings ---
  Ref<CampaignResultScreenView> _view;
  std::shared_ptr<RaceResultLocaleData> _raceResultLocaleData;
  std::shared_ptr<CampaignResultLocalization> _localization;

  // --- state ---
  CampaignResultScreenViewModelHelper _viewModelHelper;
  CampaignResultScreenViewModel _viewModel;
  std::shared_ptr<ActiveCampaignRace> _campaignRace;
  bool _hasGoneOnByItself = false;  // to the page that is being painted, whose taps count a little later
};

}  // namespace zr
