#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/animation/tween.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class DailyRewardItem;
class DailyRewardService;
class Label;
class ScrollView;

// The days of the current login interval as a strip of cards. It scrolls to the current day, lets the player collect,
// and tells when the next reward comes. The rewards are mails, which DailyRewardService claims.
class DailyRewardScreen : public SimpleScreen<DailyRewardScreen> {
 public:
  static void Open();

  void Collect();
  void SaveAndClose();
  void HandleBackPressed(OnComplete onComplete) override;

  Routine RepaintAsync() override;
  void OnShow(bool backNavigation) override;
  void OnHide() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<DailyRewardItem> InstantiateDailyRewardItem(
      const std::string& reward) const;  // null for a kind without a card
  void RepaintDays();
  void RepaintButtons();
  Routine CenterOn(Ref<DailyRewardItem> target, Ref<DailyRewardItem> side, bool animated);
  Routine CountDownLastDay();
  Routine CountDownToNextReward();
  void OnCollected();

  // --- settings; times are seconds ---
  Ref<Label> _nextRewardLabel, _eventEndLabel;
  Ref<Button> _buttonGet, _buttonClose;
  Ref<DailyRewardItem> _itemCurrencyPrefab, _itemLootboxPrefab, _itemCarPartsPrefab, _itemClassMaterialPrefab,
      _itemTierBlueprintPrefab, _itemToolPrefab;
  Ref<SceneObject> _itemsHolder;
  Ref<ScrollView> _scroll;
  Ref<AnchoredRect> _content;
  float _scrollDuration = 0.7f, _scrollDelay = 0.5f;
  Ease _scrollEase = Ease::InOutCubic;
  float _itemGetEffectDuration = 0.25f, _waitingForRewardsTimeout = 0.5f;
  std::string _nextRewardText = "Next reward in {0}", _daysRemainText = "Days left: {0}",
              _hoursRemainText = "Ends in {0}";  // text keys

  // --- state ---
  Ref<DailyRewardService> _service;
  std::vector<Ref<DailyRewardItem>> _items;
  std::vector<std::pair<std::string, Ref<DailyRewardItem>>> _rewardAndItems;  // that can be collected now
  std::vector<Routine> _timers;
  Tween _scrollTween;
};

}  // namespace zr
