/*
 * Paints one card of the daily rewards. Repaint merely stores its arguments and schedules
 * RepaintCard for the next frame, which paints the day's state and lets RepaintReward pick the
 * view and background that suit the reward. The stored values also serve later calls:
 * RepaintAsCollected feeds them back into Repaint, and a tap on the card uses them to open a
 * lootbox's details.
 */
#include "ui/screens/daily_cards/daily_reward_item.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/upgrades/upgrade_part_type.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "server/rules/currencies.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_views/reward_item_views.h"

namespace zr {

template struct Registered<DailyRewardItem>;

void DailyRewardItem::Repaint(int day, bool received, std::string reward, DropType rewardType,
                              bool canCollect) {
  _day = day;
  _received = received;
  _reward = std::move(reward);
  _rewardType = rewardType;
  _canCollect = canCollect;
  // The callback reads the fields when it runs, so after two calls in one frame both paint the
  // latest values.
  CoroutineStarter::InvokeAfterFrames(this, 1, [this] { RepaintCard(); });
}

void DailyRewardItem::RepaintCard() {
  _dayLabel->text = Format(Localize(_dayText), _day);
  _dayLabel->color = _canCollect ? _highlightedDayLabelColor : _regularDayLabelColor;
  _receivedMark->SetActive(_received);
  _glow->SetActive(_canCollect);
  _cardGroup->alpha = _received ? _cardDoneAlpha : 1;
  RepaintReward();
  // Has to follow RepaintReward, which sets the background by the kind of reward; a collectable
  // day overrides that.
  if (_canCollect) _back->sprite = _rewardBackSprite;
  // Made once, when the layout gives none, and kept for later repaints.
  if (!_greyscaleMaterial) {
    _greyscaleMaterial = MakeInterfaceMaterial(nullptr);
    _greyscaleMaterial->Set("_GrayscaleAmount", 1.0f);
  }
  // Grey is left for the days still to come, neither received nor collectable.
  _back->material = _canCollect || _received ? _colorMaterial : _greyscaleMaterial;
  _frame->SetActive(!_canCollect);
}

void DailyRewardItem::RepaintReward() {
  // A repaint may bring another kind of reward, so all four views are hidden before one is shown.
  SetActiveSafe(std::vector<Ref<Component>>{_currency, _resourceIcon, _carParts, _lootbox}, false);
  const auto shown = [](auto view) { return SetActiveSafe(view, true), view; };
  const RewardItemData::Ptr record = RewardItemData::GetRewardItem(_reward);
  // A reward without a record counts as Unknown: no view is shown and the background stays.
  switch (record ? record->rewardType : DropType::Unknown) {
    case DropType::Currency:
      shown(_currency)->Repaint(record->id, record->count);
      _back->sprite = BackOfCurrency(record->id);
      break;
    case DropType::UpgradePart:
      // The three true values stand for class material, tier blueprint and tool; other upgrade
      // parts fall through to the car parts view.
      if (ByMaterialKind(GetItemTypeByName(record->id), true, true, true))
        shown(_resourceIcon)->Repaint(record->id, record->count);
      else
        shown(_carParts)->Repaint(static_cast<const RewardItemCarData&>(*record));
      _back->sprite = _backPartsSprite;
      break;
    case DropType::Lootbox:
      // The cast is unchecked, so it rests on GetRewardItem making a RewardItemLootboxData for a
      // lootbox.
      shown(_lootbox)->Repaint(static_cast<const RewardItemLootboxData&>(*record));
      _back->sprite = _backBoxesSprite;
      break;
    case DropType::UniversalPart:
      // Shares the currency view, through another overload, and leaves the background as it is.
      shown(_currency)->Repaint(static_cast<const RewardItemUVPData&>(*record));
      break;
    default: break;
  }
}

std::shared_ptr<Sprite> DailyRewardItem::BackOfCurrency(const std::string& currency) const {
  using enum schema::TCashType;
  // An unknown name counts as Money, which has no case of its own here and so keeps the current
  // background.
  switch (CurrencyNameToType::GetTypeByName(currency).value_or(Money)) {
    case Coin: return _backCoinsSprite;
    case Gear: return _backVaziruruSprite;
    case Ticket: return _backTicketsSprite;
    case SteelToken: return _backSteelTokensSprite;
    case TarnelToken: return _backTarnelTokensSprite;
    default: return _back->sprite;
  }
}

void DailyRewardItem::PlayFxGet() { _vfxAnimator->SetTrigger(_fxTriggerIdle); }

void DailyRewardItem::PlayFxIdle() {
  // Clears the trigger that PlayFxGet sets, so that the two are not pending together.
  _vfxAnimator->ResetTrigger(_fxTriggerIdle);
  _vfxAnimator->SetTrigger(_fxTriggerGet);
}

void DailyRewardItem::OpenLootboxInfo() const {
  // Goes by the kind passed to Repaint; a tap on any other reward does nothing.
  if (_rewardType == DropType::Lootbox) Upward<LootboxScreens>::Get().OpenInfo(_reward, true, false);
}

void DailyRewardItem::OnEnabled() {
  UIHelper::SetAction(_btn, this, [this] { OpenLootboxInfo(); });
}

void DailyRewardItem::Describe(FieldTable& table) {
  table.Field("dayLabel", &DailyRewardItem::_dayLabel);
  table.Field("dayText", &DailyRewardItem::_dayText);
  table.Field("regularDayLabelColor", &DailyRewardItem::_regularDayLabelColor);
  table.Field("highlightedDayLabelColor", &DailyRewardItem::_highlightedDayLabelColor);
  table.Field("receivedMark", &DailyRewardItem::_receivedMark);
  table.Field("glow", &DailyRewardItem::_glow);
  table.Field("frame", &DailyRewardItem::_frame);
  table.Field("cardGroup", &DailyRewardItem::_cardGroup);
  table.Field("cardDoneAlpha", &DailyRewardItem::_cardDoneAlpha);
  table.Field("back", &DailyRewardItem::_back);
  table.Field("rewardBackSprite", &DailyRewardItem::_rewardBackSprite);
  table.Field("backCoinsSprite", &DailyRewardItem::_backCoinsSprite);
  table.Field("backVaziruruSprite", &DailyRewardItem::_backVaziruruSprite);
  table.Field("backTicketsSprite", &DailyRewardItem::_backTicketsSprite);
  table.Field("backSteelTokensSprite", &DailyRewardItem::_backSteelTokensSprite);
  table.Field("backTarnelTokensSprite", &DailyRewardItem::_backTarnelTokensSprite);
  table.Field("backPartsSprite", &DailyRewardItem::_backPartsSprite);
  table.Field("backBoxesSprite", &DailyRewardItem::_backBoxesSprite);
  table.Field("greyscaleMaterial", &DailyRewardItem::_greyscaleMaterial, "none");
  table.Field("colorMaterial", &DailyRewardItem::_colorMaterial, "none");
  table.Field("currency", &DailyRewardItem::_currency);
  table.Field("resourceIcon", &DailyRewardItem::_resourceIcon);
  table.Field("carParts", &DailyRewardItem::_carParts);
  table.Field("lootbox", &DailyRewardItem::_lootbox);
  table.Field("btn", &DailyRewardItem::_btn);
  table.Field("vfxAnimator", &DailyRewardItem::_vfxAnimator);
  table.Field("fxTriggerIdle", &DailyRewardItem::_fxTriggerIdle);
  table.Field("fxTriggerGet", &DailyRewardItem::_fxTriggerGet);
}

}  // namespace zr
