#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "platform/core/life.h"
#include "schema/enumerations/common.h"
#include "schema/types/campaign_calls.h"
#include "server/items/item_registry.h"

namespace zr {

class ActiveCampaignChapter;
class ActiveCampaignTier;
class BaseScreen;
struct CampaignChapterScreenViewModel;

// Hands out the claimable rewards of a chapter and then those of its tier one at a time, each at most once in a visit of
// the chapter:
//
// 1. A popup announces the reward. Its button claims it, after the choice of a car for universal parts.
// 2. The game server grants it, and the rewards screen or the unboxing shows it.
// 3. The continuation runs, also after a refusal, and asks for the next reward.
//
// Universal parts for which the player has chosen no car wait until he picks their chapter again or taps a reward on its
// map, or the program ends.
class CampaignRewardSequence : public Living {
 public:
  enum class Mode { ChapterAndTierRewards, TierRewards };

  struct RewardStatus {
    bool isShown = false, isClaimed = false;
  };
  struct StatusKeeper {
    std::array<RewardStatus, 3> allStarRewardStatus;
    RewardStatus hiddenRewardStatus, tricksRewardStatus, chapterCompleteRewardStatus;
    RewardStatus tierFirstRewardStatus, tierSecondRewardStatus, tierThirdRewardStatus;
    bool isFinished = false;

    void Reset() { *this = {}; }
  };

  // The reward in hand. Popups keep a copy of it.
  struct HotReward {
    RewardStatus* status = nullptr;  // inside the sequence's StatusKeeper
    int starRewardIndex = -1;
    std::string reward;
    schema::CampaignProgressRewardType rewardType = {};  // means nothing for a star reward
    DropType dropItemType = {};
    int taskTargetCount = 0;
    schema::CarTier tier = schema::CarTier::None;
    bool isChapterReward = false;

    bool IsRewardUVP() const { return dropItemType == DropType::UniversalPart; }
    bool IsRewardForStar() const { return starRewardIndex >= 0; }
    // In its chapter.
    int Place() const { return IsRewardForStar() ? starRewardIndex : -1 - int(rewardType); }
    bool IsSkin() const;
    void SetStarChapterReward(RewardStatus& rewardStatus, const std::string& item, int index,
                              int targetCount);
    void SetNonStarChapterReward(RewardStatus& rewardStatus, const std::string& item,
                                 schema::CampaignProgressRewardType type, int targetCount);
  };

  void Init(Ref<BaseScreen> mainScreen, std::shared_ptr<ActiveCampaignChapter> chapter,
            std::shared_ptr<ActiveCampaignTier> tier, std::function<void()> onReceivedOrSkipped, Mode mode);
  void ProcessNextReward(const CampaignChapterScreenViewModel& model);
  void Reset() { _status.Reset(); }
  static void OfferDeclinedAgain(const std::string& chapterId);
  const StatusKeeper& Status() const { return _status; }

  std::string GetChapterObjectiveId() const;  // of the reward in hand, for analytics

 private:
  using Convertible = std::shared_ptr<schema::TConvertibleItem>;

  void ProcessChapterAndTierRewards(const CampaignChapterScreenViewModel& model, bool followsClaim);
  void ProcessTierRewards(bool followsClaim);
  bool PickChapterReward(const CampaignChapterScreenViewModel& model);
  bool PickTierReward();
  bool SkipDeclined();                // true if the reward in hand is one
  std::function<void()> MarkShown();  // the reward in hand; gives what its popup's button does

  // --- claiming ---
  void ClaimReward();
  void ClaimUVPReward();
  void ClaimNonUVPReward() { SendClaimRequest(schema::CarModel::None, false); }
  void SendClaimRequest(schema::CarModel car, bool isUVP);
  void OnStarRewardClaimed(const schema::TClaimChapterRewardResponse& response, bool isUVP);
  void OnProgressRewardClaimed(const schema::TClaimCampaignProgressRewardResponse& response, bool isUVP);
  void RewardClaimSucceeded();
  void RewardClaimFailed();
  void SetAcceptInput(bool accept);

  // --- showing what was received ---
  void ShowReceived(const std::string& reward, const Convertible& convertible, bool isUVP);
  void OnClaimCarReward(const std::string& reward, const Convertible& convertible);
  void OnUPRewardClaimed(const schema::TConvertibleItem& reward);  // universal parts
  void OnNonUPRewardClaimed(const std::string& reward);
  std::function<void()> OnCollect();

  // --- analytics ---
  void AnalyticsBeforeClaim() const;
  void AnalyticsAfterClaim(const std::string& reward, const Convertible& convertible) const;
  std::string GetTargetTypeForAnalytics() const;
  std::string GetChapterTargetTypeForAnalytics() const;
  static std::string StarRewardTargetType(int index);

  StatusKeeper _status;
  Ref<BaseScreen> _mainScreen;  // takes no input while a claim runs
  std::shared_ptr<ActiveCampaignChapter> _chapter;
  std::shared_ptr<ActiveCampaignTier> _tier;
  std::string _chapterId;
  HotReward _hotReward;
  std::function<void()> _onReceivedOrSkipped;
  Mode _rewardsMode = Mode::ChapterAndTierRewards;
};

}  // namespace zr
