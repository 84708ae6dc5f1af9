/*
 * Shows the booster offers on three cards and hides the section when none of them can be bought or
 * is running. The cards learn their parent once, on creation; after that a profile update repaints
 * them for as long as the component is enabled. Items and prices come from BoostersHelper, and the
 * moment of viewing goes to the local saves.
 */
#include "ui/screens/shop/boosters/shop_weekly_pack.h"

#include <algorithm>

#include "foundation/saves/local_saves.h"
#include "server/profile/profile.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/shop/boosters/shop_item_booster.h"
#include "ui/widgets/controls/touch_controls.h"

namespace zr {

template struct Registered<ShopWeeklyPack>;

void ShopWeeklyPack::OnCreated() {
  for (const Ref<ShopItemBooster>& slot : Slots()) slot->SetParent(this);
  if (const auto viewed = Get<UIViewedNotification>()) viewed->onViewed.Add(this, &ShopWeeklyPack::OnViewed);
}

void ShopWeeklyPack::OnEnabled() { Profile::onProfileUpdate.Add(this, &ShopWeeklyPack::Repaint); }

void ShopWeeklyPack::OnDisabled() { Profile::onProfileUpdate.Remove(this, &ShopWeeklyPack::Repaint); }

std::vector<ShopItemPtr> ShopWeeklyPack::GetItems() const { return BoostersHelper::ShopItems().GetItems(); }

void ShopWeeklyPack::Repaint() {
  const BoostersHelper::ShopItemsManager& items = BoostersHelper::ShopItems();
  // The bundle's old cost is the two single prices added up, and just the Coin part of it: singles
  // at 300 and 200 Coin give 500.
  const Currencies singly =
      ShopItemPrice::GetPrice(items.Vaziruru()) + ShopItemPrice::GetPrice(items.Ticket());
  _allBoostersBox->RepaintWithOldCost(items.AllBox(), singly.GetByCashType(schema::TCashType::Coin));
  _vaziruruBox->Repaint(items.Vaziruru());
  _ticketBox->Repaint(items.Ticket());
  // Comes after the repaints, so that the cards answer for the items they have just been given.
  // One Normal or Active card keeps the section visible.
  Object().SetActive(std::ranges::any_of(Slots(), [](const Ref<ShopItemBooster>& slot) {
    return slot->GetButtonState() != ShopItemBooster::ButtonState::Locked;
  }));
}

void ShopWeeklyPack::OnViewed() {
  LocalSaves::Saves().weeklyPackViewedTimestamp = CommonScreensManager::TimeSecondsNow();
  LocalSaves::Save();
  _needNotificationsUpdate = true;
}

void ShopWeeklyPack::Describe(FieldTable& table) {
  table.Field("allBoostersBox", &ShopWeeklyPack::_allBoostersBox);
  table.Field("vaziruruBox", &ShopWeeklyPack::_vaziruruBox).Field("ticketBox", &ShopWeeklyPack::_ticketBox);
}

}  // namespace zr
