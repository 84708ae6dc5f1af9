/*
 * Filters a bazaar's stock by what the player owns, counts down daily limits and works out whether
 * the badge is lit. Update drives it: once a day it refills the limits, then it starts a wait for
 * midnight, which calls Update again, and it looks for goods worth a badge. Limits and refill time
 * are reached through virtual methods, so each derived bazaar decides where in the profile they
 * lie.
 */
#include "meta/global_events/bazaar/event_bazaar.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "foundation/time/calendar.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/rewards/item_handlers.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"

namespace zr {
namespace {

bool OwnsCar(const std::string& carId) { return Profile::GetCarById(carId) != nullptr; }

// An id without a base car is returned as it is, so a plain car counts as its own base.
std::string BaseCarOf(const std::string& skinId) {
  const CarInfo::CarPtr base = CarInfo::GetBaseCarBySkin(skinId);
  return base ? base->id : skinId;
}

}  // namespace

// Two skins of one car count once, since the set holds base cars.
template <class Offer>
int EventBazaar<Offer>::CountBazaarSkins() const {
  std::set<std::string> cars;
  for (const OfferPtr& offer : CarSkinsAll()) cars.insert(BaseCarOf(At(GoodsOf(*offer), 0)));
  return int(cars.size());
}

template <class Offer>
auto EventBazaar<Offer>::CurrentCarSkins() const -> Offers {
  Offers offers = CarSkinsAll();
  std::erase_if(offers, [](const OfferPtr& offer) {
    const std::vector<std::string>& goods = GoodsOf(*offer);
    const bool isOwned = OwnsCar(At(goods, 0)) || OwnsCar(BaseCarOf(At(goods, 0)));
    // An owner keeps the offers with exactly one item, the others keep those with two or more.
    // With the car in the garage, {skin} stays and {skin, car} goes; without it, the other way
    // round.
    return isOwned ? goods.size() != 1 : goods.size() <= 1;
  });
  return offers;
}

// The result is the same all day long: if today began at 864000, it is 950400 until midnight.
// Update relies on this to tell whether today's refill is done.
template <class Offer>
int32_t EventBazaar<Offer>::GetTimeUpdate() {
  return ToUnixTimestamp(StartOfDay(UnbiasedTime::Now())) + secondsPerDay;
}

template <class Offer>
float EventBazaar<Offer>::GetTimeToUpdate() {
  return float(TotalSeconds(GetTimeToMidnight()));
}

template <class Offer>
bool EventBazaar<Offer>::GetAvailableItems(const std::string& bazaarId, int& count) const {
  const int32_t* left = StoredLimits()->Find(bazaarId);
  count = left ? *left : 0;
  return !left || count > 0;
}

// Builds the map anew, so limits of offers that have left the stock disappear. Limits of other
// events and entries under car ids, which record sales, are carried over. With {car: 0, part: 1}
// and 5 parts a day, the result is {car: 0, part: 5}.
template <class Offer>
void EventBazaar<Offer>::ResetAvailableItems() {
  schema::Map<std::string, int32_t> limits;
  for (const auto& [id, left] : StoredLimits())
    if (IsLimitOfOtherEvent(id) || CarInfo::GetDataById(id)) limits[id] = left;
  for (const OfferPtr& offer : CarParts())
    if (offer->available > 0) limits[*offer->id] = offer->available;
  StoredLimits() = std::move(limits);
  Profile::Instance()->SaveProfile();
}

// A sold car stands among the limits, with none left for good.
template <class Offer>
void EventBazaar<Offer>::NoteSale(const std::string& carId) {
  StoredLimits().Edit()[carId] = 0;
  Profile::Instance()->SaveProfile();
}

template <class Offer>
void EventBazaar<Offer>::SubAvailableItem(const std::string& bazaarId) {
  // An offer without a limit must stay out of the map: the index operator would create it at 0,
  // and the decrement would then close it for the day.
  if (StoredLimits()->contains(bazaarId)) --StoredLimits().Edit()[bazaarId];
}

template <class Offer>
void EventBazaar<Offer>::BuyPart(const std::string& bazaarId, const std::string& partId, int count,
                                 BazaarCarChoice::OnBought callback) {
  if (int left = 0; !GetAvailableItems(bazaarId, left)) return;
  Upward<BazaarCarChoice>::Get().BuyParts(
      bazaarId, Event(), partId, count,
      [bazaar = Ref<EventBazaar>(this), bazaarId, callback](bool success, schema::CarModel model) {
        if (success && bazaar) bazaar->SubAvailableItem(bazaarId);
        if (callback) callback(success, model);
      });
}

template <class Offer>
void EventBazaar<Offer>::Update() {
  if (Upward<TutorialState>::Get().EnableTutorial() || !ProfileSaveLoad::wasSync) return;
  if (const int32_t next = GetTimeUpdate(); !StoredLimits().IsSet() || StoredRefillTime() < next) {
    // The time goes in first because ResetAvailableItems saves the profile, and that save should
    // hold both.
    StoreRefillTime(next);
    ResetAvailableItems();
  }
  // Also after a restart on the same day, and when game time has reached midnight a little before the clock.
  if (!_refill.IsRunning())
    _refill = CoroutineStarter::StartCoroutine(UpdateAvailableItemsAsync(this, GetTimeToUpdate()));
  SeekNotification();
}

template <class Offer>
Routine EventBazaar<Offer>::UpdateAvailableItemsAsync(Ref<EventBazaar> bazaar, float delaySeconds) {
  co_await Seconds(delaySeconds);
  if (!bazaar) co_return;
  // Update starts a new wait only when none is running, so this one has to be cleared first or the
  // chain of days would end here.
  bazaar->_refill = {};
  bazaar->Update();
}

template <class Offer>
std::vector<std::string> EventBazaar<Offer>::GetAvailableItems() const {
  std::vector<std::string> ids;
  const auto addIf = [&](const OfferPtr& offer, bool isUseful) {
    if (isUseful && CanAfford(*offer)) ids.push_back(*offer->id);
  };
  for (const OfferPtr& offer : Cars()) addIf(offer, !OwnsCar(At(GoodsOf(*offer), 0)));
  for (const OfferPtr& offer : CurrentCarSkins())
    addIf(offer, !std::ranges::all_of(GoodsOf(*offer), OwnsCar));
  for (const OfferPtr& offer : CarParts()) {
    // Goods that can't be parsed as an id with a count give no item, and the offer is left out.
    // Parts above the player's highest car tier are left out too.
    const auto item = TryToParseIdCountString(At(GoodsOf(*offer), 0));
    addIf(offer,
          item && Profile::MaxCarTier() >= UniversalPartHandler::UniversalPartsTierToRegular(item->id));
  }
  return ids;
}

// An offer that was seen doesn't light the badge again, even if the player could not afford it for
// a while in between.
template <class Offer>
void EventBazaar<Offer>::SeekNotification() {
  _hasNew =
      std::ranges::any_of(GetAvailableItems(), [&](const std::string& id) { return !_notify.contains(id); });
}

template <class Offer>
void EventBazaar<Offer>::UpdateNotification() {
  for (const std::string& id : GetAvailableItems()) _notify.insert(id);
}

// The method bodies are in this file, so a further offer type needs its own line here, besides a
// GoodsOf overload and the extern line in the header.
template class EventBazaar<schema::TGEShopItem>;
template class EventBazaar<schema::THalloweenBazaarItem>;

}  // namespace zr
