#pragma once

#include <string>
#include <vector>

#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {

class UICarPartsUniversal;
class UIIconCurrency;
class UIResourcesIcon;

// A card of any kind, seen through what all cards can do.
class UniversalRewardData {
 public:
  struct RewardState {
    std::string rewardId;  // a reward item string
    bool collected = false, locked = false, selected = false, premium = false;
    float alpha = 1;
  };

  UniversalRewardData() = default;
  explicit UniversalRewardData(SceneObject& card);  // shows it; throws when it lacks a capability

  bool IsExist() const { return _reward && _rewardCollected && _rewardLock && _selectable && _premium; }
  void Set(const RewardState& state);
  void SetGrayscale(float grayscale, const Color& tint, const Color& tone, float brightness);
  void SetAlpha(float alpha);
  void ActivateVfx(bool canCollect, bool exclusive);
  void Destroy();

 private:
  Ref<IDoable> _rewardCollected;
  Ref<ILockable> _rewardLock;
  Ref<IReward> _reward;
  Ref<ISelectable> _selectable;
  Ref<IPremium> _premium;
  Ref<SceneObject> _rewardObject;
};

// A slot that makes the right card for any reward, and greys it while it is locked. It stays empty for a reward that
// has no card.
class UIUniversalReward : public Component {
 public:
  using RewardState = UniversalRewardData::RewardState;

  void Set(RewardState state);  // its alpha is the slot's own
  void Set(const std::string& rewardId, bool collected, bool locked, bool selected, bool premium) {
    Set({rewardId, collected, locked, selected, premium});
  }
  void SetGrayTint(bool locked);
  void ResetGrayTint() { SetGrayTint(_locked); }
  UniversalRewardData& Item() { return _rewardItem; }
  Ref<SceneObject> RewardHolder() const { return _rewardHolder; }

  // --- further cards in the slot's holder, which belong to the caller ---
  UniversalRewardData CreateRewardItem(const RewardState& state);
  std::vector<UniversalRewardData> CreateRewardListItems(const std::vector<RewardState>& states);
  static void ClearItems(std::vector<UniversalRewardData>& items);
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> TemplateFor(const std::string& rewardId) const;

  // --- settings ---
  Ref<SceneObject> _carReward, _carPartsReward, _currencyReward, _classMaterialsReward, _blueprintsReward,
      _toolsReward, _lootboxReward, _skinReward;
  Ref<SceneObject> _rewardHolder;
  Color _lockTone;
  float _grayscale = 0.9f, _brightness = 0.8f, _alphaLock = 0.8f;  // of a locked card

  // --- state ---
  UniversalRewardData _rewardItem;
  Ref<SceneObject> _itemTemplate;  // of which the card is a copy
  bool _locked = false;
};

// Shows one currency or upgrade part by switching between displays that are all there.
class UnitedRewards : public Component, public IReward {
 public:
  void Set(const std::string& item) override;
  void Set(const std::string& id, int count);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void DisableAllItems();

  Ref<UIIconCurrency> _currency;
  Ref<UICarPartsUniversal> _carParts;
  Ref<UIResourcesIcon> _classMaterialsIcon, _blueprintsIcon, _toolsIcon;
  bool _isSet = false;  // perhaps before it was first shown
};

}  // namespace zr
