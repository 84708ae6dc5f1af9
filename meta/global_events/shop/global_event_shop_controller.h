#pragma once

#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "meta/global_events/engine/global_event_controller.h"
#include "platform/core/notification.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/global_events.h"

namespace zr::schema {
struct TGEGetShopItemResponse;
}

namespace zr {

// The shop of one global event: the server's list of items with their present prices, and their purchase. One item is
// earned by watching a video and then cools down. The list is empty until the first answer.
class GlobalEventShopController : public Living {
 public:
  struct ItemState {
    std::string id;
    schema::TGECurrency priceCurrency = {};
    int price = 0, priceWithoutDiscount = 0;
    std::vector<std::string> rewards;  // the first is shown
    schema::TCashType commonPriceCurrency = {};
    int discountAmountLeft = 0;  // purchases
    schema::TGEPriceType priceType = {};
    int32_t timerEndTimeStamp = -1;  // Unix seconds; -1 unless it is a video item that was claimed
  };
  using OnFail = std::function<void(const std::exception* error)>;  // null for a refusal

  static inline Notification<> onUpdate;  // the shop of any event has a new list

  void SetEventType(GlobalEventRow event) { _globalEventPrefab = std::move(event); }
  void Update();  // asks for the list
  void Stop() {}

  int GetItemsCount() const { return int(_itemStates.size()); }
  ItemState GetItem(int index) const { return _itemStates.at(size_t(index)); }
  bool HasNotification() const;  // the video item can be taken
  bool Validate(const std::string& id, int& index) const;
  bool IsCanPurchase(const std::string& id) const;
  void Purchase(const std::string& id, std::function<void()> onSuccess, OnFail onFail);

 private:
  void SetItems(const schema::TGEGetShopItemResponse& reply);

  GlobalEventRow _globalEventPrefab;
  std::vector<ItemState> _itemStates;  // in the server's order
};

}  // namespace zr
