#pragma once

#include <memory>
#include <string>

#include "platform/scene/object.h"
#include "server/items/item_registry.h"

namespace zr {

class Animator;
class Button;
class CanvasGroup;
class Image;
class Label;
class Material;
class RewardItemCarParts;
class RewardItemCurrency;
class RewardItemLootbox;
class Sprite;
class UIResourcesIcon;

// One day of the daily reward: received, ready to be collected, or still to come. Its layout is ui/daily_cards/reward.
class DailyRewardItem : public Component {
 public:
  // Shows from the next frame on.
  void Repaint(int day, bool received, std::string reward, DropType rewardType, bool canCollect);
  void RepaintAsCollected() { Repaint(_day, _received || _canCollect, _reward, _rewardType, false); }
  void PlayFxGet();
  void PlayFxIdle();
  void OpenLootboxInfo() const;

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintCard();
  void RepaintReward();
  std::shared_ptr<Sprite> BackOfCurrency(const std::string& currency) const;

  // --- settings ---
  Ref<Label> _dayLabel;
  std::string _dayText = "Day {0}";
  Color _regularDayLabelColor, _highlightedDayLabelColor;
  Ref<SceneObject> _receivedMark, _glow, _frame;
  Ref<CanvasGroup> _cardGroup;
  float _cardDoneAlpha = 0.6f;
  Ref<Image> _back;
  std::shared_ptr<Sprite> _rewardBackSprite, _backCoinsSprite, _backVaziruruSprite, _backTicketsSprite,
      _backSteelTokensSprite, _backTarnelTokensSprite, _backPartsSprite, _backBoxesSprite;
  std::shared_ptr<Material> _greyscaleMaterial, _colorMaterial;  // none: the interface's grey and plain ones
  Ref<RewardItemCurrency> _currency;
  Ref<UIResourcesIcon> _resourceIcon;
  Ref<RewardItemCarParts> _carParts;
  Ref<RewardItemLootbox> _lootbox;
  Ref<Button> _btn;
  Ref<Animator> _vfxAnimator;
  std::string _fxTriggerIdle, _fxTriggerGet;  // PlayFxGet sets the first, PlayFxIdle the second

  // --- state ---
  int _day = 0;
  bool _received = false, _canCollect = false;
  std::string _reward;
  DropType _rewardType = DropType::Unknown;
};

}  // namespace zr
