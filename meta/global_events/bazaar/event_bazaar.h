#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "meta/upward/bazaar_car_choice.h"
#include "platform/core/life.h"
#include "platform/scene/routine.h"
#include "schema/types/global_events.h"
#include "schema/types/seasonal_event.h"

namespace zr {

// What an offer gives. The first item decides what kind of offer it is.
inline const std::vector<std::string>& GoodsOf(const schema::TGEShopItem& offer) { return offer.rewards; }
inline const std::vector<std::string>& GoodsOf(const schema::THalloweenBazaarItem& offer) {
  return offer.items;
}

// What the bazaars of the global events and of the seasonal event share: a fixed stock of cars, skins and parts, the
// daily limits of the parts, and the badge for goods that have become affordable. The limits lie in the client half of
// the profile and are refilled at the server's midnight.
template <class Offer>
class EventBazaar : public Living {
 public:
  using OfferPtr = std::shared_ptr<Offer>;
  using Offers = std::vector<OfferPtr>;

  // --- the stock, in the order of the configuration ---
  Offers Cars() const { return Section(schema::TGEShopSlotType::Cars); }
  Offers CarSkinsAll() const { return Section(schema::TGEShopSlotType::CarsAndSkins); }
  Offers CarParts() const { return Section(schema::TGEShopSlotType::CarParts); }
  int CountBazaarSkins() const;    // the cars that the skins belong to
  Offers CurrentCarSkins() const;  // each skin alone for the owner of its car, and with the car for others

  // --- daily limits ---
  static int32_t GetTimeUpdate();  // the next midnight, in Unix seconds
  static float GetTimeToUpdate();  // seconds until then
  // Whether the offer may be bought today, and how often. Without a limit: true and 0.
  bool GetAvailableItems(const std::string& bazaarId, int& count) const;
  void ResetAvailableItems();
  void SubAvailableItem(const std::string& bazaarId);
  // Buys universal parts through the choice of a car. Calls nobody back when today's limit is used up.
  void BuyPart(const std::string& bazaarId, const std::string& partId, int count,
               BazaarCarChoice::OnBought callback);

  // --- cars and skins that the player has from here, and not from elsewhere ---
  bool HasSold(const std::string& carId) const { return StoredLimits()->contains(carId); }
  void NoteSale(const std::string& carId);

  void Update();
  static Routine UpdateAvailableItemsAsync(Ref<EventBazaar> bazaar, float delaySeconds);
  void Stop() { _refill.Stop(); }  // no longer waits for midnight

  // --- the badge ---
  bool HasNotification() const { return _hasNew; }
  std::vector<std::string> GetAvailableItems() const;  // the ids of what the player could buy now
  void SeekNotification();
  virtual void UpdateNotification();  // the player has seen all of that

 protected:
  using Limits = schema::Field<schema::Map<std::string, int32_t>>;

  virtual Offers Section(schema::TGEShopSlotType slot) const = 0;
  virtual bool CanAfford(const Offer& offer) const = 0;
  virtual std::optional<schema::GlobalEvent> Event() const = 0;
  virtual Limits& StoredLimits() const = 0;
  virtual bool IsLimitOfOtherEvent(const std::string& /*bazaarId*/) const { return false; }
  virtual int32_t StoredRefillTime() const = 0;
  virtual void StoreRefillTime(int32_t unixSeconds) = 0;

  bool _hasNew = false;

 private:
  std::set<std::string> _notify;  // offers that the player has seen since the program started
  Routine _refill;
};

extern template class EventBazaar<schema::TGEShopItem>;
extern template class EventBazaar<schema::THalloweenBazaarItem>;

}  // namespace zr
