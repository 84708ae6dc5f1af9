#pragma once

#include <memory>
#include <string>

#include "ui/screens/campaign/tiers/campaign_main_view_model.h"

namespace zr {

class ActiveCampaignChapter;
class ActiveCampaignRace;
class ActiveCampaignTier;
class CampaignMainScreenView;

// The campaign's first screen: a row of tiers, of which one is open and shows its chapters. It is also the way into the
// campaign for other features, and counts what the campaign button's badge shows.
class CampaignMainScreen : public SimpleScreen<CampaignMainScreen> {
 public:
  // --- opening; an unknown chapter or race leads to the tier of the next race ---
  static void Open();
  // The chapter's map goes on top, and the race's popup on that if there is a race id.
  static void Open(int tierIndex, const std::string& chapterId, const std::string& raceId = {});
  static void Open(const std::shared_ptr<ActiveCampaignChapter>& chapter);
  static void Open(const std::shared_ptr<ActiveCampaignRace>& race);
  static void OpenChapter(const std::string& chapterId);
  static void OpenRace(const std::string& raceId, bool selectCar);
  static void SelectCarForRace(
      const std::shared_ptr<ActiveCampaignRace>& race);  // one of the chapter's class

  static int LastOpenedCampaignTier();
  static void SetLastOpenedCampaignTier(int index);
  static int CurrentTierOpened();  // -1: none

  // --- badges ---
  static int GetNotificationsCount();
  static bool HasNotifications() { return GetNotificationsCount() > 0; }
  static int GetTierNotificationsCount(const ActiveCampaignTier& tier);
  static bool TierHasNotification(const ActiveCampaignTier& tier) {
    return GetTierNotificationsCount(tier) > 0;
  }
  static bool ChapterHasNotification(const ActiveCampaignChapter& chapter);
  static bool ChapterHasRewardsForClaim(const ActiveCampaignChapter& chapter);
  static bool ChapterOffersTierReward(const ActiveCampaignChapter& chapter);
  static bool ChapterHasNonRewardNotifications(const ActiveCampaignChapter& chapter);  // it was never opened

  void OnSelectChapter(int tierIndex, const std::string& lockedMessage);
  void OnSelectSmallChapter(const std::string& chapterId, const std::string& lockedMessage);

  void OnCreate() override;
  // Builds it anew, which uses up the marks of what was unlocked just now.
  IScreenEntityViewModel* GetViewModel() override;
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  using Model = CampaignMainScreenViewModel;

  std::vector<Model::Block> GetChapters();
  Model::Block GetCampaignTierData(const ActiveCampaignTier& tier);

  Ref<CampaignMainScreenView> _view;
  bool _closedBlocks = false;  // the next block that is built starts shut
  Model _model;
};

}  // namespace zr
