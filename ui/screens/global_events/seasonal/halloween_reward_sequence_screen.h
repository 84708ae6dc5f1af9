#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;
class RewardItemLootbox;
class UICarUpgradePart;
class UICurrencyReward;

// Presents what a draw of either event's roulette has won: currencies, car parts and boxes. These open once it is collected.
class HalloweenRewardSequenceScreen : public SimpleScreen<HalloweenRewardSequenceScreen> {
 public:
  static Ref<HalloweenRewardSequenceScreen> Open(std::vector<std::string> rewards,
                                                 std::function<void()> onCollected = {});

  void Repaint();
  void OnCollectPressed();

  void OnShow() override;
  void OnHide() override;
  void HandleBackPressed(OnComplete onComplete) override;  // collects, so that the caller goes on
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> CreateCell(const std::string& reward);

  Ref<Button> _collectBtn;
  Ref<UICarUpgradePart> _carUpgradePartProto;
  Ref<UICurrencyReward> _currencyProto;
  Ref<RewardItemLootbox> _lootboxProto;
  Ref<SceneObject> _rewardsHolder;
  Ref<Label> titleLabel, receivedLabel;
  std::string congratsText = "Congratulations!", receivedText = "You received";  // text keys

  std::vector<std::string> rewards;
  std::function<void()> onCollected;
  std::vector<Ref<SceneObject>> _cachedItems;
};

}  // namespace zr
