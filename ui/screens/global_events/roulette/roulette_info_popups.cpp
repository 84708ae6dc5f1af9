/*
 * Fills the popups that list a roulette's rules and the chances of its prizes. The template holds
 * the common path: showing the screen sets up the close buttons and calls the popup's Repaint,
 * which passes the texts and draw limits to RepaintTexts and the prizes to RepaintRows. For each
 * reward, RepaintRows asks the popup for a row prototype and a number of stars. A popup has to
 * know its roulette before it is shown, so both Open functions set their fields first.
 */
#include "ui/screens/global_events/roulette/roulette_info_popups.h"

#include <sstream>

#include "foundation/containers/lists.h"
#include "foundation/localization/numbers.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/roulette/global_event_roulette.h"
#include "meta/global_events/roulette/halloween_roulette_controller.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/global_events/roulette/global_event_roulette_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_stars.h"

namespace zr {

// Only lootboxes and currencies touch the icon and the amount. Another item type is logged, while
// a reward without an item is not. In both cases the row keeps the look it was copied with, but
// still gets its chance and stars.
void HalloweenRoulettePopupRewardItem::Repaint(const std::string& reward, double chancePercent, int stars) {
  const std::optional<DropItem> item = DropItemsInfo::GetOneDropItemInfo(reward);
  if (item && item->type == DropType::Lootbox) {
    _amountHolder->SetActive(false);
    // The item gives only the id of the box, so the icon id comes from the box's template. Without
    // a template the icon stays as it was.
    if (const auto box =
            FindRecord(RemotePrefabsManager::Prefabs().lootboxTemplates, &schema::TLootbox::boxId, item->id))
      IconManager::GetLootboxIconAsync(*box->iconId, IconInto(_icon));
  } else if (item && item->type == DropType::Currency) {
    _amountHolder->SetActive(true);
    IconManager::GetCurrencyIconAsync(item->id, item->count, IconInto(_icon));
    _amount->text = AmountText(item->count);
  } else if (item) {
    LogError("Unsupported drop type");
  }
  // These are enough digits for any chance, and too few for the error of the multiplication by 100.
  constexpr int digits = 15;
  std::ostringstream chance;
  // In doubles 0.07 * 100 is 7.000000000000001, which 15 digits round to 7, while 0.125 still
  // gives 12.5.
  chance.precision(digits);
  chance << chancePercent;
  _label->text = LocalizeNumber(Format(_chanceText, chance.str()));
  _stars->Set(stars, false);
}

void HalloweenRoulettePopupRewardItem::Describe(FieldTable& table) {
  using T = HalloweenRoulettePopupRewardItem;
  table.Field("icon", &T::_icon).Field("label", &T::_label).Field("amount", &T::_amount);
  table.Field("amountHolder", &T::_amountHolder)
      .Field("chanceText", &T::_chanceText)
      .Field("stars", &T::_stars);
}

template <class T>
void RouletteInfoPopup<T>::OnShow() {
  UIHelper::SetAction(_closeBtns, this, T::Hide);
  Repaint();
}

template <class T>
void RouletteInfoPopup<T>::OnHide() {
  for (const Ref<Button>& button : _closeBtns) button->onClick.RemoveAll();
}

template <class T>
void RouletteInfoPopup<T>::RepaintTexts(const Desc& desc, int goodWindow, int bestWindow) {
  _titleLabel->text = Localize(desc.title);
  _top1Label->text = Localize(desc.top1);
  // The number goes in after the translation, so each translation of the two options has to keep
  // its {0}.
  _firstOptionLabel->text = Format(Localize(desc.firstOption), goodWindow);
  _secondOptionLabel->text = Format(Localize(desc.secondOption), bestWindow);
  _bottomLabel->text = Localize(desc.bottom);
}

template <class T>
void RouletteInfoPopup<T>::RepaintRows(const std::vector<std::string>& rewards,
                                       const std::vector<double>& chances) {
  SetActiveSafe(_itemsCache, false);
  DestroyAndClear(_itemsCache);
  // The decrement inside the test lets an unsigned index reach 0 and stop: three rewards give 2,
  // 1, 0, and an empty list gives no rows.
  for (size_t i = rewards.size(); i-- > 0;) {
    const Ref<Row> prototype = RowPrototype(rewards[i]);
    // A copy goes under its prototype's own parent, so the place of the prototype decides where
    // its rows appear.
    const Ref<Row> row = _itemsCache.emplace_back(Copy(prototype, prototype->Object().Parent()));
    SetActiveSafe(row, true);
    // The two lists run in parallel, and at throws if there are fewer chances than rewards.
    // Chances are shares of 1, so 0.07 becomes 7 percent.
    row->Repaint(rewards[i], chances.at(i) * 100, Stars(rewards[i]));
  }
}

template <class T>
void RouletteInfoPopup<T>::Desc::Describe(FieldTable& table) {
  table.Field("title", &Desc::title).Field("top1", &Desc::top1).Field("firstOption", &Desc::firstOption);
  table.Field("secondOption", &Desc::secondOption).Field("bottom", &Desc::bottom);
}

template <class T>
void RouletteInfoPopup<T>::Describe(FieldTable& table) {
  using Popup = RouletteInfoPopup;
  BaseScreen::Describe(table);
  table.Field("closeBtns", &Popup::_closeBtns).Field("titleLabel", &Popup::_titleLabel);
  table.Field("top1Label", &Popup::_top1Label).Field("firstOptionLabel", &Popup::_firstOptionLabel);
  table.Field("secondOptionLabel", &Popup::_secondOptionLabel).Field("bottomLabel", &Popup::_bottomLabel);
}

// The template's bodies are in this source file, so code elsewhere links to these two
// instantiations. They have to stand below the bodies, and a popup with another T needs its own
// line here.
template class RouletteInfoPopup<GlobalEventRouletteInfoPopup>;
template class RouletteInfoPopup<HalloweenRouletteInfoPopup>;

template struct Registered<HalloweenRoulettePopupRewardItem>;
template struct Registered<GlobalEventRouletteInfoPopup>;
template struct Registered<HalloweenRouletteInfoPopup>;

Ref<GlobalEventRouletteInfoPopup> GlobalEventRouletteInfoPopup::Open(int rouletteIndex) {
  std::shared_ptr<IGlobalEventRoulette> roulette = RunningEventRoulette(rouletteIndex);
  if (!roulette) return {};
  const auto popup = ScreenController::Instance().GetScreen<GlobalEventRouletteInfoPopup>();
  popup->_controller = std::move(roulette);
  popup->_rouletteIndex = rouletteIndex;
  return SimpleScreen::Open();
}

void GlobalEventRouletteInfoPopup::Repaint() {
  // Each roulette index needs its own description, or at throws.
  RepaintTexts(_descriptions.at(size_t(_rouletteIndex)), _controller->GetMaxGoodAttemptsCount(),
               _controller->GetMaxBestAttemptsCount());
  RepaintRows(_controller->GetRewardsInfo(), _controller->GetRewardChances());
}

auto GlobalEventRouletteInfoPopup::RowPrototype(const std::string& reward) const -> Ref<Row> {
  switch (RoulettePrizes::GetRouletteCellType(reward)) {
    case RouletteCell::Type::Currency: return _rewardCurrencyItemProto;
    case RouletteCell::Type::Lootbox: return _rewardLootboxItemProto;
    // Every type other than currency and lootbox shares the event currency row.
    default: return _rewardEventCurrencyItemProto;
  }
}

int GlobalEventRouletteInfoPopup::Stars(const std::string& reward) const {
  return _controller->GetStarsForReward(reward);
}

void GlobalEventRouletteInfoPopup::Describe(FieldTable& table) {
  using T = GlobalEventRouletteInfoPopup;
  RouletteInfoPopup::Describe(table);
  table.Field("rewardCurrencyItemProto", &T::_rewardCurrencyItemProto);
  table.Field("rewardEventCurrencyItemProto", &T::_rewardEventCurrencyItemProto);
  table.Field("rewardLootboxItemProto", &T::_rewardLootboxItemProto).Field("descriptions", &T::_descriptions);
}

void HalloweenRouletteInfoPopup::Open(schema::TRouletteType type) {
  ScreenController::Instance().GetScreen<HalloweenRouletteInfoPopup>()->_rouletteType = type;
  SimpleScreen::Open();
}

void HalloweenRouletteInfoPopup::OnShow() {
  // The base OnShow calls Repaint, which uses the controller, so this has to come first.
  _controller = &GlobalEventManager::Halloween().Roulette();
  RouletteInfoPopup::OnShow();
}

void HalloweenRouletteInfoPopup::Repaint() {
  const schema::THalloweenSettings& settings = *RemotePrefabsManager::Prefabs().halloweenSettings;
  const int bestWindow = _controller->GetMaxAttemptsCount(_rouletteType);
  // Any type other than pumpkin takes the g fields. The good prize's window comes from the
  // settings, but the best prize's window comes from the controller.
  if (_rouletteType == schema::TRouletteType::pumpkin) {
    RepaintTexts(_descPumpkin, settings.pGoodRewardConfirmedAttempts, bestWindow);
    RepaintRows(settings.pRouletteRewards, settings.pRouletteChances);
  } else {
    RepaintTexts(_descGhost, settings.gGoodRewardConfirmedAttempts, bestWindow);
    RepaintRows(settings.gRouletteRewards, settings.gRouletteChances);
  }
}

int HalloweenRouletteInfoPopup::Stars(const std::string& reward) const {
  return HalloweenRouletteController::Prizes(_rouletteType).Stars(reward);
}

void HalloweenRouletteInfoPopup::Describe(FieldTable& table) {
  using T = HalloweenRouletteInfoPopup;
  RouletteInfoPopup::Describe(table);
  table.Field("rewardItemProto", &T::_rewardItemProto);
  table.Field("descPumpkin", &T::_descPumpkin).Field("descGhost", &T::_descGhost);
}

}  // namespace zr
