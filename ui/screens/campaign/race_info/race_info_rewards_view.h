#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "schema/enumerations/offers.h"
#include "ui/widgets/reward_lists/pooled_reward_lists.h"

namespace zr {

class FormatLabel;
class Label;

// The rewards block of a campaign race's popup.
namespace UICampaignRaceInfoPopUp {

struct BonusRewardData {
  int idx = 0;               // among all rewards
  int bonusRemainCount = 0;  // that the offer has still to give
};

// Which of the rewards come from the campaign bonus pack.
struct BonusRewardsData {
  schema::TOfferType offerType = {};
  int startIdx = -1, endIdx = -1;  // the first and the last; -1: none
  std::vector<BonusRewardData> allRewardData;
  bool isPurchased = false;

  void Clear() { *this = {.offerType = offerType}; }
};

struct RewardsViewModel {
  bool isMainRaceFirstCompletion = false, isMainRaceMayDrop = false;
  int todayTriesLeftCount = 0;
  DateTime todayTriesRefreshTicks;  // in the past while tries are left
  ItemList rewards;
  BonusRewardsData bonusRewardsData;
};

// A list of drops in which those of the bonus pack have cells of their own.
class DropRewardList : public UIDropRewardList {
 public:
  using UIDropRewardList::RepaintReward;
  void RepaintReward(const ItemList& rewards, const BonusRewardsData& bonusPackData);

  static void Describe(FieldTable& table);

 private:
  void Init() override;
  const BaseUIRewardListProtos& GetCurrentUiRewardListProtos() const override;
  Ref<BaseUIReward> RepaintOneReward(const DropRewardItemData* record, int index) override;

  BaseUIRewardListProtos _uiBonusDropRewardListProtos;

  BonusRewardsData _bonusPackData;
  bool _isBonusCell = false;  // the one that is being made
};

class RewardsView : public Component {
 public:
  void Init(
      std::function<void()> onTodayTriesRefreshTimerElapsed);  // only the first call after ResetView counts
  void Repaint(const RewardsViewModel& model);
  void ResetTries();
  void ResetView();
  void OnTodayTriesRefreshTimerElapsed();

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintTitle(const RewardsViewModel& model);
  void RepaintTries();

  // --- settings; the texts are keys ---
  Ref<Label> _titleLabel;
  std::string _titleLabelRewardText = "Reward", _titleLabelFirstCompletionRewardText = "First win reward",
              _titleLabelMayDropText = "May drop";
  Ref<FormatLabel> _titleInfoLabel;
  std::string _titleInfoLabelTodayTriesFormatText = "Tries left today: {0}",
              _titleInfoLabelTodayTriesRefreshFormatText = "New tries in {0}";
  Ref<DropRewardList> _uiRewardList;

  // --- state ---
  bool _isInitialized = false;
  std::function<void()> _onTodayTriesRefreshTimerElapsed;
  int _todayTriesLeftCount = 0;
  TimeSpan _todayTriesRefreshTimeSpan{};
  float _timer = 0;  // seconds towards the next tick
};

}  // namespace UICampaignRaceInfoPopUp
}  // namespace zr
