#pragma once

#include <memory>
#include <string>

#include "foundation/upward/features.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class ActiveCampaignChapter;
class ActiveCampaignRace;
class CampaignRaceInfoPopUpView;
class CampaignRaceInfoPopUpViewModelHelper;
struct CampaignRaceInfoPopUpViewModel;

// A campaign race's goals, rewards and prices, over its chapter's map. From here the player drives it, completes it
// without driving, or changes cars. The selection lies in MenuSelection and outlasts the hiding of the popup.
class CampaignRaceInfoPopUp : public SimpleScreen<CampaignRaceInfoPopUp> {
 public:
  static constexpr float OnRaceClickCooldown = 0.5f;  // seconds

  CampaignRaceInfoPopUp();
  ~CampaignRaceInfoPopUp() override;

  static void Open(const std::string& chapterId, const std::string& raceId);

  static const std::shared_ptr<ActiveCampaignChapter>& SelectedCampaignChapter();
  static const std::shared_ptr<ActiveCampaignRace>& SelectedCampaignRace();
  static bool WaitForCarSelect();  // the car list or the checks before the race have the player
  static bool AlreadyOpeningCarListScreen() { return WaitForCarSelect(); }
  bool IsRaceAvailable() const;  // for the current car

  void OnClickRace();
  void OnClickAutoRace();
  void GoToCars(bool toWorkshop);
  void OnClickClose();
  void OnTodayTriesRefreshTimerElapsed() { StartRepaintAsync(); }

  void OnShow(bool backNavigation) override;
  void OnShow() override;
  void HandleBackPressed(OnComplete onComplete) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  CampaignRaceInfoPopUpViewModel& Model() const;
  bool AcceptRaceClick();
  void CheckAndStartRace();
  void ShowAutoRaceResult();
  void OnNewUnlock(Feature feature);
  void OnUpdateOffers();

  Ref<CampaignRaceInfoPopUpView> _view;
  std::unique_ptr<CampaignRaceInfoPopUpViewModelHelper> _viewModelHelper;
  double _onRaceLastTimeCalled = 0;  // game time
};

}  // namespace zr
