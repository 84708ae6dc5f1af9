#pragma once

#include <functional>
#include <string>

#include "ui/screens/campaign/result/campaign_result_view_model.h"
#include "ui/widgets/reward_lists/pooled_reward_lists.h"

namespace zr {

class Button;
class Image;
class Label;

// The pieces of a campaign race's result that show rewards.
namespace UICampaignResult {

// A list of cards that has a second set of them for what the campaign bonus pack has paid.
class RewardsList : public UIRewardsList {
 public:
  void RepaintReward(const ItemList& rewards, bool doStack = true, bool ensureSibling = false) override;
  void RepaintBonusOfferReward(const ItemList& rewards, bool doStack = true, bool ensureSibling = false);

  static void Describe(FieldTable& table);

 private:
  void Init() override;
  const BaseUIRewardListProtos& GetCurrentUiRewardListProtos() const override;

  BaseUIRewardListProtos _uiBonusOfferRewardListProtos;
  bool _isBonusOfferReward = false;
};

// The line that tells what the rewards are for.
class RewardsListDescView : public Component {
 public:
  void RepaintExtraGoal(const std::string& iconId, const std::string& description);
  void RepaintBonusOffer(const std::string& iconId, const std::string& description);
  void RepaintDescription(const std::string& description);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
  Ref<Label> _label;
};

// Offers the campaign bonus pack with the coins that it would pay for each race.
class GetGrowInvestView : public Component {
 public:
  void Init(std::function<void(schema::TOfferType)> onOfferShop, std::function<void()> onClickNext);
  void Repaint(const CampaignResultScreenViewModel::GetGrowInvestModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _labelTitle;
  Ref<BaseUIReward> _uiRewardVaziruru;
  Ref<Button> _buttonGet, _buttonCancel;

  std::function<void(schema::TOfferType)> _onOfferShop;
};

}  // namespace UICampaignResult
}  // namespace zr
