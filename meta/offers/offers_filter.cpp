/*
 * Narrows a list of statuses in stages, and a status must pass every one. FilterOffers first drops
 * nulls, which the later stages would dereference, then applies the garage gate, and then runs
 * IsOfferShown on what is left. The statuses are shared objects and are filled in on the way:
 * their period and rewards may come from the record, and the expiry and car checks read them.
 * OffersHelper builds its offers from the result.
 */
#include "meta/offers/offers_filter.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/offers/offers_helper.h"
#include "meta/upward/garage_offer_gate.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/ab_tests/ab_test_service.h"

namespace zr {

namespace {

// Lists of numbers compare just as offer versions do.
std::optional<std::vector<int>> ParseOfferVersion(std::string_view text) {
  std::vector<int> numbers;
  // A field that isn't a number becomes -1 and spoils the whole version: "1.x.3" gives {1, -1, 3}
  // and is refused. The size is tested first because the minimum of an empty list is undefined.
  for (std::string_view field : Split(text, ".")) numbers.push_back(ParseInt(field).value_or(-1));
  if (numbers.size() < 2 || numbers.size() > 4 || std::ranges::min(numbers) < 0) return std::nullopt;
  return numbers;
}

bool IsOfferShown(schema::TOfferStatus& status, const std::vector<std::string>& audiences) {
  const auto record =
      FindLastRecord(RemotePrefabsManager::Prefabs().offers, &schema::TOffer::id, status.offerPrefabId);
  if (!record) {
    LogError("Can't find offer by id '{0}' in remote prefabs!", *status.offerPrefabId);
    return false;
  }
  if (!OffersFilter::CheckVersion(*record, Application::version)) return false;
  if (!ABTestOffers::IsActiveOffer(*record) || ABTestOffers::IsSkipBySplitTest(status, *record)) return false;
  // InitStatus must come before both the expiry test and the car filter, since it supplies the
  // period and the rewards that they read.
  if (!Offer::InitStatus(status, record.get()) || Offer::IsStatusExpired(status)) return false;
  // The player must belong to every audience that the record names: one that names two is hidden
  // from a player who has one of them. An empty list admits everybody.
  if (!std::ranges::all_of(*record->audiences,
                           [&](const std::string& name) { return Contains(audiences, name); }))
    return false;
  return !OffersFilter::IsSkipByPlatform(*record) && !OffersFilter::HasFilterByCars(status, *record);
}

}  // namespace

// Only the list is a copy. The statuses are the caller's own objects, so what InitStatus writes is
// visible there too.
OfferStatuses OffersFilter::FilterOffers(OfferStatuses statuses, const std::vector<std::string>& audiences) {
  std::erase(statuses, nullptr);
  if (!Upward<GarageOfferGate>::Get().CanShowOffers()) RemoveAllButAvailableBeforeUnlockOffers(statuses);
  std::erase_if(statuses, [&](const auto& status) { return !IsOfferShown(*status, audiences); });
  return statuses;
}

void OffersFilter::RemoveAllButAvailableBeforeUnlockOffers(OfferStatuses& statuses) {
  // A status without a record leaves here silently while the gate is closed; otherwise
  // IsOfferShown logs it.
  std::erase_if(statuses, [](const auto& status) {
    const auto record = GetOfferPrefabById(status->offerPrefabId);
    return !record || !IsAvailableBeforeUnlockOffer(*record);
  });
}

bool OffersFilter::IsAvailableBeforeUnlockOffer(const schema::TOffer& record) {
  // For this type the trigger names a race that must have been played. The weekly pack uses the
  // same field for a list of days.
  if (record.type == schema::TOfferType::beginner_pack1)
    return CampaignManager::RaceWasPlayedBefore(*record.trigger);
  return record.type == schema::TOfferType::upgrade_pack;
}

bool OffersFilter::CheckVersion(const schema::TOffer& record, std::string_view appVersion) {
  const auto own = ParseOfferVersion(appVersion);
  // A missing limit is replaced by the app's own version, so its comparison holds. Both limits are
  // inclusive, but a shorter version is lower: 1.10.0 passes a minimum of 1.9 because 10 exceeds
  // 9, and fails a maximum of 1.10. If the app's version can't be read, even a record without
  // limits fails.
  const auto lowest = record.minClientVersion.empty() ? own : ParseOfferVersion(record.minClientVersion);
  const auto highest = record.maxClientVersion.empty() ? own : ParseOfferVersion(record.maxClientVersion);
  if (own && lowest && highest) return *own >= *lowest && *own <= *highest;
  LogError("Can't compare offer version: offerPrefabId={0}, minClientVersion={1}, maxClientVersion={2}",
           *record.id, *record.minClientVersion, *record.maxClientVersion);
  return false;
}

bool OffersFilter::IsSkipByPlatform(const schema::TOffer& record) {
  // Only the record's side is put in lower case, so the platform's text has to be in lower case to
  // match.
  return !record.onlyForPlatform.empty() &&
         ToLower(record.onlyForPlatform) != ToText(NetworkServiceManager::GetClientInfo().platform);
}

bool OffersFilter::HasFilterByCars(const schema::TOfferStatus& status, const schema::TOffer& record) {
  // Buying one super offer must not take it out of its set.
  if (Ref<OffersHelper> helper = OffersHelper::Instance();
      helper && helper->GetSuperOffers().Contains(status.id))
    return false;
  auto isOwned = [](schema::CarBaseId car) { return Profile::HasCar(car); };
  // One missing required car or one owned excluded car is enough. Empty lists rule nothing out.
  if (!std::ranges::all_of(*record.onlyForPlayersWithCar, isOwned) ||
      std::ranges::any_of(*record.onlyForPlayerWithoutCar, isOwned))
    return true;
  // A single skin that the player already owns hides the whole offer, whatever else it contains.
  // Super offers are exempt by type, even before they are in the set.
  return status.type != schema::TOfferType::super_offer &&
         std::ranges::any_of(*status.rewards, [](const std::string& item) {
           return RewardsManager::IsSkin(item) && Profile::GetCarById(item);
         });
}

std::shared_ptr<schema::TOffer> OffersFilter::GetOfferPrefabById(std::string_view id) {
  for (const auto& record : RemotePrefabsManager::Prefabs().offers)
    if (ToLower(record->id) == ToLower(id)) return record;
  return nullptr;
}

}  // namespace zr
