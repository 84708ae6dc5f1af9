#pragma once

#include <string>

#include "meta/offers/campaign_offers.h"
#include "ui/screens/campaign/chapter/campaign_chapter_view_model.h"
#include "ui/screens/campaign/rewards/campaign_reward_sequence.h"

namespace zr {

class ActiveCampaignRace;
class CampaignChapterProgressAnimator;
class CampaignChapterScreenView;

// One chapter as a map of its races. After every repaint it hands out the rewards that have become claimable, and then
// shows an offer or lets newly unlocked features be announced. A deep link may carry the race that has just ended. If it
// was won, the next race's popup opens by itself once nothing else asks for the player's attention.
class CampaignChapterScreen : public SimpleScreen<CampaignChapterScreen> {
 public:
  static void Open(const std::string& chapterId);
  static void Open(const std::string& chapterId,
                   const std::string& raceId);  // with its popup, if it can start
  static bool RaceCanBeStarted(const std::string& raceId);
  static void UpdateChapterData();

  // --- for popups that have to wait ---
  static bool IsActiveAndShowingSequence();
  static bool IsActiveAndShowingRewardSequence();
  bool IsShowingRewardSequence() const { return !_rewardSequence.Status().isFinished; }
  bool IsShowingOfferSequence() const;

  void OnSelectRace(const std::string& raceId);
  void OnSelectReward();  // offers again what can be claimed, as when the chapter is picked
  void UpdateModelAndRepaint();

  using SimpleScreen::OnShow;
  void OnShow(bool backNavigation) override;
  void OnDisabled() override { StopAllRoutines(); }
  IScreenEntityViewModel* GetViewModel() override { return &_model; }
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  void OpenFromDeepLink();
  Routine UpdateModelAndRepaintAsync();
  Routine RunPostRewardActionsOnFreshOffers();
  void RunPostRewardActions();
  Routine OpenNextRace();

  Ref<CampaignChapterScreenView> _view;
  Ref<CampaignChapterProgressAnimator> _progressPanel;

  CampaignChapterScreenViewModel _model;
  bool _awaitsOffers = false;                    // the server's answer about them
  std::shared_ptr<ActiveCampaignRace> _wonRace;  // just now; none once the player has seen a race's popup
  Routine _pendingOffer;                         // on the shared host
  CampaignRewardSequence _rewardSequence;
  CampaignOffers::ShowProcessor _offersShowProcessor;
};

}  // namespace zr
