#pragma once

#include <functional>
#include <optional>
#include <string>

#include "services/ads/ads_manager.h"
#include "ui/screens/shop/daily/shop_daily_pack_model.h"

namespace zr {

class Animator;
class Button;
class Image;
class Label;
class UICarUpgradePart;
class UICost;
class UICurrencyReward;
class UIGrayscale;
class UILootbox;
class UIResourcesIcon;

// The card of one daily deal. A tap plays the ad of a free deal, or has the price approved; then the section buys it.
class ShopDailyItem : public Component {
 public:
  using Deal = ShopDailyPackModel::DailyItem;
  using BuyAction = std::function<void(ShopDailyItem& cell, const Deal& deal, AdsManager::Done onComplete,
                                       bool isAdReward, AdsManager::Placement placement)>;

  void SetBuyAction(BuyAction onBuy) { _onBuy = std::move(onBuy); }  // without one the card only shows
  void Repaint(const Deal& deal);
  void SetStateLocked();
  void RunAnimation();
  void OnClick();

  bool ButtonEnabled() const;
  void SetButtonEnabled(bool isEnabled);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  enum class State { Normal, Locked, Free, Claimed };

  void HideRewards();
  bool ShowReward(const std::string& rewardId);  // false, with an error, when it has no card for it
  bool ShowUpgradePart(const std::string& id, int count);
  void SetState(State state);

  // --- settings ---
  Ref<UIGrayscale> _grayscale;
  Ref<Animator> _animator;
  Ref<SceneObject> _adLabel;
  Ref<UICarUpgradePart> _upgradePart;
  Ref<UICurrencyReward> _currencyPart;
  Ref<UILootbox> _lootboxPart;
  Ref<UIResourcesIcon> _blueprintPart, _toolPart, _materialPart;
  Ref<UICost> _cost;
  Ref<SceneObject> _lockedSample;
  Ref<Button> _button;
  Ref<Image> _costLabel, _costLabelSale, _cardFrame;  // the price's panel, that of a lowered price, the frame
  Color _normalFrameColor, _normalPanelColor, _freeFrameColor, _claimedFrameColor, _lockedFrameColor;
  std::string _claimedText = "CLAIMED", _purchasedText = "BOUGHT";  // text keys

  // --- state ---
  BuyAction _onBuy;
  std::optional<Deal> _viewModel;
};

// The card of the special deal. Once all other deals are taken, it lets the player choose a car for its parts.
class ShopDailySpecialItem : public Component {
 public:
  void Repaint(const ShopDailyPackModel::SpecialItem& deal);
  void OnCollect();

  static void Describe(FieldTable& table);

 private:
  void SetState(const std::string& title, const std::string& progress, bool isReady, bool isGray);

  // --- settings ---
  Ref<UIGrayscale> _grayscale;
  Ref<Label> _labelCount, _labelProgress, _labelTitle;
  Ref<Image> _imgCarPartIcon, _imgPanel;
  Ref<SceneObject> _imgBgNormal, _imgBgReady, _imgFrameReady;
  Ref<Button> _buttonCollect, _buttonInfo;
  Ref<Label> _tooltipTitle, _tooltipText;
  // Text keys.
  std::string _claimedText = "CLAIMED", _progressText = "{0}/{1}", _collectText = "COLLECT";
  std::string _readyCollectText = "Your bonus is ready!", _infoCollectText = "Take all {0} deals for a bonus";
  std::string _titleTooltipText = "{0} universal parts",
              _textTooltipText = "{0} parts for a car of your choice.";
  std::string _readyColor = "#FF8A00", _claimedPanelColor = "#404452", _normalPanelColor = "#001832";

  // --- state ---
  schema::CarTier _carTier = {};
};

}  // namespace zr
