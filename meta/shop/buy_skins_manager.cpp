/*
 * Keeps the skins that the server has drawn for the shop, renews them when their time is up and
 * buys them. Replies and pushed sections both go through UpdateSection, which stores the section
 * in the server profile and lets an existing manager rebuild its items. Each rebuild also restarts
 * the wait for the next renewal, and the end of that wait asks the server again, which closes the
 * circle.
 */
#include "meta/shop/buy_skins_manager.h"

#include "meta/shop/shop_item_cost.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/ads.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "schema/types/shop.h"
#include "schema/types/shop_calls.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/economy/analytic_event_expense.h"
#include "services/events/economy/analytic_event_income.h"

namespace zr {

template struct Registered<BuySkinsManager>;

namespace {

// Separate from the manager, which is a singleton only while enabled, so a pushed section is
// stored even when there is no manager to show it.
struct SkinShopListener : Living, SkinShopUpdates {
  void UpdateSection(std::shared_ptr<schema::TSkinShopSection> section) override {
    BuySkinsManager::UpdateSection(std::move(section));
  }
};

}  // namespace

void BuySkinsManager::ListenToServer() { Upward<SkinShopUpdates>::Offer(&WorldState<SkinShopListener>()); }

// A null section leaves the stored one as it was. Storing comes before the rebuild because
// InitInternal reads the section from the profile.
void BuySkinsManager::UpdateSection(std::shared_ptr<schema::TSkinShopSection> section) {
  if (!section) return;
  Profile::Server().skinShopSection = std::move(section);
  if (Ref<BuySkinsManager> manager = Instance()) manager->InitInternal();
}

bool BuySkinsManager::IsStateExists() { return Profile::Server().skinShopSection->nextUpdateTimestamp > 0; }

bool BuySkinsManager::IsRefreshAdsEnabled() {
  return Profile::Instance()->CarsCount() >=
         RemotePrefabsManager::Prefabs().adsRewardsSettings->shopSkinsNeedCarsToEnable;
}

int BuySkinsManager::SecondsToUpdate() const { return _nextUpdateTimestamp - UnbiasedTime::ToUnixSeconds(); }

void BuySkinsManager::OnEnabled() {
  SingletonWhileEnabled::OnEnabled();
  Profile::onProfileUpdate.Add(this, &BuySkinsManager::UpdatePurchasedCars);
  // A stored section that is still current is shown without a request.
  if (IsStateExists() && !IsTimeToUpdate())
    InitInternal();
  else
    GetStateFromServer();
}

void BuySkinsManager::OnDisabled() {
  SingletonWhileEnabled::OnDisabled();
  Profile::onProfileUpdate.Remove(this, &BuySkinsManager::UpdatePurchasedCars);
}

void BuySkinsManager::GetStateFromServer() {
  server::UpdateShopSkins()
      .OnResult(this,
                [](const schema::TUpdateShopSkinsResponse& reply) { UpdateSection(reply.skinShopSection); })
      .OnError(this, [this] {
        // A manager that has been disabled meanwhile doesn't retry; OnEnabled decides anew whether
        // to ask.
        if (IsActiveAndEnabled()) StartRoutine(AskAgainLater());
      });
}

Routine BuySkinsManager::AskAgainLater() {
  constexpr float retrySeconds = 30;
  co_await RealSeconds(retrySeconds);
  GetStateFromServer();
}

void BuySkinsManager::InitInternal() {
  const schema::TSkinShopSection& section = *Profile::Server().skinShopSection;
  _drawTimestamp = section.lastUpdateTimestamp;
  _skinItems.clear();
  // The size before each insertion serves as the slot index: 0 for the first, 1 for the second.
  // TryToPurchaseSkin relies on the list having the same order as the server's slots.
  for (const auto& slot : section.slots)
    _skinItems.push_back({slot->carBaseId, int(_skinItems.size()), slot->price,
                          slot->purchased || Profile::HasCar(slot->carBaseId)});
  // A second loop, because push_back may move the earlier items, whereas now each one stays at its
  // address.
  for (SkinShopItem& item : _skinItems)
    item.itemCost = std::make_shared<ShopItemCost>(item, ShopSection::Skins);
  StartWaitingForUpdateTime();
  onStateUpdated.SafetyInvoke();
}

void BuySkinsManager::StartWaitingForUpdateTime() {
  _nextUpdateTimestamp = Profile::Server().skinShopSection->nextUpdateTimestamp;
  // Drops the previous wait and any pending retry, so that rebuilding repeatedly doesn't pile up
  // requests.
  StopAllRoutines();
  StartRoutine(WaitForUpdateTime());
}

Routine BuySkinsManager::WaitForUpdateTime() {
  // A server that answers with the same renewal again is late, and must not be asked without a pause.
  constexpr float secondsUntilRepeat = 120;
  if (_askedForTimestamp == _nextUpdateTimestamp) co_await RealSeconds(secondsUntilRepeat);
  while (SecondsToUpdate() > 1) co_await RealSeconds(1);
  // Noted before asking, for the wait that the answer will start. After asking at 5000, an answer
  // with 9000 is waited for normally, while another 5000 costs the pause first.
  _askedForTimestamp = _nextUpdateTimestamp;
  GetStateFromServer();
}

void BuySkinsManager::UpdatePurchasedCars() {
  // A login brings the skins that were drawn at midnight or on another device.
  if (Profile::Server().skinShopSection->lastUpdateTimestamp != _drawTimestamp) return InitInternal();
  bool hasChanged = false;
  for (SkinShopItem& item : _skinItems) {
    const bool isOwned = Profile::HasCar(item.carId);
    // exchange stores the new state and returns the old one. As |= doesn't short-circuit, the
    // remaining items are updated even after a change was found.
    hasChanged |= std::exchange(item.isBought, isOwned) != isOwned;
  }
  if (hasChanged) onStateUpdated.SafetyInvoke();
}

void BuySkinsManager::TryToPurchaseSkin(int slotIndex, std::function<void()> onSuccess) {
  if (slotIndex < 0 || slotIndex >= std::ssize(_skinItems))
    return LogError("BuySkinsManager: TryToPurchaseSkin: wrong slotIndex: {0}", slotIndex);
  // Both calls come before the request, ahead of anything the purchase changes; the matching
  // reports follow only an ok reply.
  AnalyticEventExpense::BeforeExpense();
  AnalyticEventIncome::BeforeIncome();
  // The item is captured as a copy, since InitInternal clears the list before the reports read it.
  // The rebuild precedes onSuccess, so the caller already finds the new list.
  server::BuyShopSkin({.slotIdx = slotIndex})
      .OnResult(this, [this, item = _skinItems[size_t(slotIndex)],
                       onSuccess](const schema::TBuyShopSkinResponse& reply) {
        if (reply.code != schema::TBuyShopSkinResponseCode::ok) return;
        InitInternal();
        if (onSuccess) onSuccess();
        AnalyticEventIncome::LogOnPurchase(ShopSection::Skins, item.Id(), ItemList{ToText(item.carId)}, 1);
        // An item without a price is reported as income only.
        if (const std::optional<CashAmount> price = item.Price())
          AnalyticEventExpense::Expense(ShopSection::Skins, item.Id(), price->type, price->amount);
      });
}

}  // namespace zr
