/*
 * Keeps the list of shop items of one global event and handles their purchase. Update requests the
 * items, SetItems joins the reply with the configuration and the player's claim times, and the
 * other methods answer from that list. A purchase applies the returned profile, reports to the
 * caller and then requests the items again. The event must be set before Update, SetItems or
 * Purchase runs, since they dereference it unchecked.
 */
#include "meta/global_events/shop/global_event_shop_controller.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "platform/core/log.h"
#include "schema/enumerations/common.h"
#include "schema/find_record.h"
#include "schema/types/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

void GlobalEventShopController::Update() {
  const schema::GlobalEvent event = _globalEventPrefab->eventId;
  // The seasonal event's rows have no shop of this kind, and this runs after every change of the profile.
  if (!FindRecord(RemotePrefabsManager::Prefabs().globalEventShop, &schema::TGEShopItem::event, event))
    return;
  server::GEGetShopItems({.event = event})
      .OnResult(this, [this](const schema::TGEGetShopItemResponse& reply) { SetItems(reply); })
      .OnError([] { LogWarning("GE shop error"); });
}

void GlobalEventShopController::SetItems(const schema::TGEGetShopItemResponse& reply) {
  const auto playerState = Profile::Server().geState[*_globalEventPrefab->eventId];
  // The list is rebuilt from nothing, so an index from Validate holds only until the next reply.
  _itemStates.clear();
  for (const auto& item : reply.items) {
    const auto record =
        FindRecord(RemotePrefabsManager::Prefabs().globalEventShop, &schema::TGEShopItem::id, *item->id);
    if (!record) LogError("Cant find item with id {0} in GlobalEventShop prefab", item->id);
    // An item is dropped if the configuration doesn't know it or gives it a slot other than Shop.
    if (!record || record->slot != schema::TGEShopSlotType::Shop) continue;

    // Claim times matter only for advertisement items; null stands for an item that was never
    // claimed or is paid for.
    const int32_t* claimed = playerState && item->priceType == schema::TGEPriceType::Advertisement
                                 ? playerState->rewardTimestamp->Find(item->id)
                                 : nullptr;
    // The price to pay comes from the reply and the undiscounted one from the configuration. An
    // advertisement claimed at 1000 with a timeout of 30 minutes is ready at 2800. The -1 lies
    // before any current time, so an unclaimed one is ready at once.
    _itemStates.push_back({.id = item->id,
                           .priceCurrency = item->priceCurrency,
                           .price = item->price,
                           .priceWithoutDiscount = record->price,
                           .rewards = item->rewards,
                           .commonPriceCurrency = item->commonPriceCurrency,
                           .discountAmountLeft = item->discountAmountLeft,
                           .priceType = item->priceType,
                           .timerEndTimeStamp = claimed ? *claimed + record->timeoutMinutes * 60 : -1});
  }
  onUpdate.SafetyInvoke();
}

bool GlobalEventShopController::HasNotification() const {
  const ItemState* video = FindEntry(_itemStates, &ItemState::priceType, schema::TGEPriceType::Advertisement);
  return video && video->timerEndTimeStamp < UnbiasedTime::ToUnixSeconds();
}

// On failure index is -1, so callers must test the result before using it.
bool GlobalEventShopController::Validate(const std::string& id, int& index) const {
  const auto found = std::ranges::find(_itemStates, id, &ItemState::id);
  index = found == _itemStates.end() ? -1 : int(found - _itemStates.begin());
  return index >= 0;
}

bool GlobalEventShopController::IsCanPurchase(const std::string& id) const {
  int index = 0;
  if (!Validate(id, index)) return false;
  const ItemState& item = _itemStates[size_t(index)];
  switch (item.priceType) {
    case schema::TGEPriceType::EventCurrency:
      return GlobalEventManager::GetCurrency(item.priceCurrency) >= item.price;
    case schema::TGEPriceType::CommonCurrency:
      return Profile::CanSpendCash(item.commonPriceCurrency, item.price);
    case schema::TGEPriceType::Advertisement: return UnbiasedTime::ToUnixSeconds() >= item.timerEndTimeStamp;
  }
  // Reached only for a price type outside the cases above; such an item can't be bought.
  return false;
}

void GlobalEventShopController::Purchase(const std::string& id, std::function<void()> onSuccess,
                                         OnFail onFail) {
  int index = 0;
  // A refusal here calls onFail before anything is sent. It gets null, as it does when the server
  // refuses; only a failed request passes an exception.
  if (!Validate(id, index) || !IsCanPurchase(id)) return onFail(nullptr);

  // Applying the profile advances the events, which may end this one.
  const auto onAnswer = [shop = Ref<GlobalEventShopController>(this), onSuccess, onFail](const auto& reply) {
    // Applied before the callbacks, so they already see the new balance. The lambda is generic
    // because the two calls below have different reply types, each with its own code enumeration.
    if (reply.serverProfile) Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
    *reply.code == std::remove_cvref_t<decltype(*reply.code)>::ok ? onSuccess() : onFail(nullptr);
    // The callbacks run even if the shop is gone by now; only the refresh needs it.
    if (shop) shop->Update();
  };
  const auto onError = [onFail](const std::exception& error) {
    LogError("GE shop error");
    onFail(&error);
  };
  const schema::GlobalEvent event = _globalEventPrefab->eventId;
  // The index is still valid, as nothing since Validate has rebuilt the list. Advertisement items
  // are claimed as a reward, all others are bought.
  if (GetItem(index).priceType == schema::TGEPriceType::Advertisement)
    server::GEReward({.id = id, .event = event}).OnResult(onAnswer).OnError(onError);
  else
    server::GEBuy({.item = id, .event = event}).OnResult(onAnswer).OnError(onError);
}

}  // namespace zr
