/*
 * Runs the popup that sells pass levels in two packs. Open stores the caller's callback in the
 * screen before showing it; OnShow then looks up both shop items, binds the buttons and starts a
 * repaint, which refills the model from the SeasonsManager. A press on a buy button leads to Buy,
 * which checks the cash, blocks input and pays. OnBought finishes a successful payment, while a
 * failed one just gives the input back.
 */
#include "ui/screens/race_pass/popups/buy_level_popup.h"

#include "foundation/text/reward_entries.h"
#include "foundation/text/text.h"
#include "foundation/time/late_callback.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/log.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

template struct Registered<SeasonsBuyLevelsPopupView>;
template struct Registered<SeasonsBuyLevelPopup>;

void SeasonBuyLevelPopupModelHelper::UpdateModel(SeasonsBuyLevelsPopupModel& model) {
  model.level = SeasonsManager::Instance()->PassLevel();
  model.fewLevelsCount = GetLevelsCount(SeasonsManager::oneLevelShopItemId);
  model.manyLevelsCount = GetLevelsCount(SeasonsManager::manyLevelsShopItemId);
  // The limit is inclusive. If it were 50 and the large pack held 10 levels, the pack could be
  // bought at level 40 (40 + 10 = 50) but not at 41 (51).
  model.hasRoomForMany =
      model.level + model.manyLevelsCount <= SeasonsManager::Instance()->MaxLevelBeforePlus();
}

int SeasonBuyLevelPopupModelHelper::GetLevelsCount(std::string_view shopItemId) {
  const ShopItemPtr item = ShopItems::GetItem(shopItemId);
  // Just the first drop entry counts, so a pack has to list its levels first. An entry that can't
  // be parsed ends at the 0 below as well.
  if (!item)
    LogError("ShopItem {0} NOT found in ShopItem prefabs!", shopItemId);
  else if (item->dropItemsIds.empty())
    LogError("ShopItem {0} is wrong: DropItemsIds is null or empty!", shopItemId);
  else if (const std::optional<RewardEntry> levels = ParseRewardEntry(item->dropItemsIds[0]))
    return levels->count;
  return 0;
}

void SeasonsBuyLevelsPopupView::Init(const ShopItemPtr& few, const ShopItemPtr& many,
                                     const std::function<void(const ShopItemPtr&)>& onBuy,
                                     const std::function<void()>& onClose) {
  UIHelper::SetAction(_close, this, onClose);
  // The lambdas capture by value, so the buttons keep their own copies of the item and of onBuy
  // after the references passed to Init are gone.
  UIHelper::SetAction(_buyFewButton, this, [=] { onBuy(few); });
  UIHelper::SetAction(_buyManyButton, this, [=] { onBuy(many); });
  // An item may be null when the configuration lacks it; its cost label is then left as it was.
  if (few) _buyFewCost->Set(few);
  if (many) _buyManyCost->Set(many);
}

void SeasonsBuyLevelsPopupView::Repaint(const SeasonsBuyLevelsPopupModel& model) {
  _levelText->text = GetDigits(model.level);
  _fewLevelsCount->text = GetDigits(model.fewLevelsCount);
  _manyLevelsCount->text = GetDigits(model.manyLevelsCount);
  _buyManyButton->interactable = model.hasRoomForMany;
}

void SeasonsBuyLevelsPopupView::Describe(FieldTable& table) {
  using T = SeasonsBuyLevelsPopupView;
  table.Field("close", &T::_close)
      .Field("buyFewButton", &T::_buyFewButton)
      .Field("buyManyButton", &T::_buyManyButton);
  table.Field("levelText", &T::_levelText)
      .Field("buyFewCost", &T::_buyFewCost)
      .Field("buyManyCost", &T::_buyManyCost);
  table.Field("fewLevelsCount", &T::_fewLevelsCount).Field("manyLevelsCount", &T::_manyLevelsCount);
}

void SeasonsBuyLevelPopup::Open(std::function<void()> onBuy) {
  // Stored before the popup opens and replaced on each call, so an empty callback also drops that
  // of an earlier caller.
  ScreenController::Instance().GetScreen<SeasonsBuyLevelPopup>()->_onBuy = std::move(onBuy);
  OpenAsync();
}

void SeasonsBuyLevelPopup::OnShow() {
  _itemFew = ShopItems::GetItem(SeasonsManager::oneLevelShopItemId);
  _itemMany = ShopItems::GetItem(SeasonsManager::manyLevelsShopItemId);
  _view->Init(
      _itemFew, _itemMany, [this](const ShopItemPtr& item) { Buy(item); }, &Hide);
  // The buttons are bound on every show, but a repaint that is already running isn't started a
  // second time.
  if (!IsRepaint()) StartRepaintAsync();
}

Routine SeasonsBuyLevelPopup::RepaintAsync() {
  SeasonBuyLevelPopupModelHelper::UpdateModel(_viewModel);
  _view->Repaint(_viewModel);
  co_await NextFrame();
}

void SeasonsBuyLevelPopup::Buy(const ShopItemPtr& item) {
  // A true result ends the purchase here, before any cash is checked or spent.
  if (CloseIfOver()) return;
  ShopItemPrice::CheckEnoughCashOrOpenShop(item, [&](bool isEnough) {
    if (!isEnough) return Close();
    // Input stays off while the payment is pending, so a second press can't pay twice. Both
    // outcomes have to turn it on again: OnBought after success, the second callback after
    // failure, which leaves the popup open for another try.
    SetAcceptInput(false);
    ShopItemCost(item, ShopSection::SeasonPassLevels)
        .Pay(LateCallback<>(this, [this] { OnBought(); }),
             LateCallback<>(this, [this] { SetAcceptInput(true); }));
  });
}

// The caller's callback runs first, while the popup is still open; then the manager is told of the
// new level, and the popup closes last.
void SeasonsBuyLevelPopup::OnBought() {
  if (_onBuy) _onBuy();
  SeasonsManager::LevelIsUpdated();
  SetAcceptInput(true);
  Close();
}

void SeasonsBuyLevelPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &SeasonsBuyLevelPopup::_view);
}

}  // namespace zr
