/*
 * Fills and repaints the popup that advertises a vehicle box. Open keeps the shop item and its
 * slot, looks up the box id and opens the screen; GetViewModel then gathers the cars, name,
 * countdown, remembered look and season for the view. A box with the wrong number of cars closes
 * the popup instead of being painted.
 */
#include "ui/screens/boxes/purchase/lootbox_popup.h"

#include "foundation/containers/lists.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/log.h"
#include "schema/types/seasons.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

template struct Registered<LootboxPopup>;

void LootboxPopup::Open(const LootboxData& lootbox) {
  // Data without a shop item or with slot -1 opens nothing.
  if (lootbox.stringId.empty() || lootbox.index == -1) return;
  const Ref<LootboxPopup> popup = ScreenController::Instance().GetScreen<LootboxPopup>();
  popup->_lootbox = lootbox;
  popup->_lootboxId = LootboxService::GetLootboxIdByShopId(lootbox.stringId);
  OpenAsync();
}

bool LootboxPopup::IsSeasonLootbox(const std::string& shopItemId) {
  return shopItemId == ServicesManager::GetLootboxService()->SeasonBoxId();
}

size_t LootboxPopup::GetRequiredCarsNumber(const std::string& shopItemId) {
  return IsSeasonLootbox(shopItemId) ? LootboxPopupViewModel::seasonCars : LootboxPopupViewModel::regularCars;
}

TimeSpan LootboxPopup::GetRemainigTime(const LootboxService& service) const {
  return service.GetRotationTime(_lootbox.index) - UnbiasedTime::Now();
}

LootboxData LootboxPopup::GetTemplateIndexByLootbox() const {
  // The slot is part of the key, so the same box in another slot gets its own look: box "abc" in
  // slot 3 gives "abc%3". Index -1 tells the view to pick a look and save it under this key.
  const std::string key = _lootboxId + separate + std::to_string(_lootbox.index);
  const LootboxData* saved =
      FindEntry(LocalSaves::Saves().templateIndexesByLootbox, &LootboxData::stringId, key);
  return saved ? *saved : LootboxData{key, -1};
}

IScreenEntityViewModel* LootboxPopup::GetViewModel() {
  _model.listCarsIds = LootboxService::GetCars(_lootboxId);
  // The count also matters to the view, which takes two cars to mean the season look.
  if (const size_t required = GetRequiredCarsNumber(_lootbox.stringId);
      _model.listCarsIds.size() != required) {
    LogError("LOOTBOXPOPUP GetViewModel: car list for box {0} is wrong: {1} cars required, {2} present!",
             _lootboxId, required, _model.listCarsIds.size());
    Close();
    return nullptr;
  }
  _model.nameLootbox = DropItemsInfo::GetHandler(_lootboxId).GetName(_lootboxId);
  _model.remainingTime = GetRemainigTime(*ServicesManager::GetLootboxService());
  _model.templateIndexByLootbox = GetTemplateIndexByLootbox();
  const auto season = SeasonsManager::Instance()->CurrentConfig();
  _model.seasonBgImage = season && IsSeasonLootbox(_lootbox.stringId) ? *season->seasonId : "";
  return &_model;
}

Routine LootboxPopup::RepaintAsync() {
  // The actions go by position, in the order in which Actions declares them. Later repaints pass
  // them again, but the view ignores them until OnHide resets it.
  _view->Init({OnClickGoToShop, OnClickClose, OnCompleteTime, [this] { OnClickInfo(); }});
  if (GetViewModel()) _view->Repaint(_model);
  co_return;
}

void LootboxPopup::OnClickGoToShop() {
  ShopScreenWithTabs::Open(ShopScreens::CenteredOn::VehicleLootbox);
  Close();
}

void LootboxPopup::OnClickInfo() const { DropRateScreen::Open(_lootboxId); }

void LootboxPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &LootboxPopup::_view);
}

}  // namespace zr
