/*
 * Joins an offer's status with its record from the remote prefabs and answers for its price,
 * pictures, timing and automatic opening. The constructor finds the record and shop items, then
 * InitStatus completes the status, on which the later answers rest. The static status methods work
 * on a bare status, without an Offer. When an offer last opened by itself is kept in the client
 * half of the profile, by offer id.
 */
#include "meta/offers/offer.h"

#include <algorithm>

#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "meta/offers/offers_helper.h"
#include "meta/upward/text_tags.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/offer_variants.h"

namespace zr {

using schema::TOfferType;

// The record is looked up through _status, so _status has to be initialised before _record; the
// order of the members in the class decides that.
Offer::Offer(std::shared_ptr<schema::TOfferStatus> status)
    : _status(std::move(status)),
      _record(
          FindRecord(RemotePrefabsManager::Prefabs().offers, &schema::TOffer::id, _status->offerPrefabId)) {
  if (_record) {
    _cost = ShopItems::GetItem(_record->id);
    // The optional variant is a shop item of its own, whose id is the offer's id plus the suffix.
    _costOptional = ShopItems::GetItem(*_record->id + std::string(optionalOfferSuffix));
  } else {
    LogError("Can't find offer by id '{0}' in remote prefabs!", *_status->offerPrefabId);
  }
  // Has to come before ChooseIcon, which may look at the reward cars and so needs the rewards
  // filled in.
  InitStatus(*_status, PrefabData());
  _iconId = ChooseIcon();
}

bool Offer::InitStatus(schema::TOfferStatus& status, const schema::TOffer* record) {
  // Rewards that the status already brings are kept; the record's are a substitute, and without a
  // record the list is empty.
  if (!status.rewards.IsSet()) status.rewards = record ? *record->rewards : ItemList();
  // Other types keep the time and period they came with. These two take theirs from the record's
  // dates.
  if (!record || (status.type != TOfferType::super_offer && status.type != TOfferType::fixed_date))
    return true;
  const std::optional<DateTime> firstDay = ParseDate(record->startDate), lastDay = ParseDate(record->endDate);
  if (!firstDay || !lastDay) {
    LogError("The offer '{0}' has no valid dates: '{1}' to '{2}'", *record->id, *record->startDate,
             *record->endDate);
    // The rewards are filled in by now, but time and activePeriod are left as they were.
    return false;
  }
  status.time = ToUnixTimestampMilliseconds(*firstDay) / 1000;
  // The last day counts in full, hence the extra day: from the 1st to the 3rd makes three days, or
  // 259200 seconds.
  status.activePeriod = ToInteger<int32_t>(TotalSeconds(*lastDay + std::chrono::days(1) - *firstDay));
  return true;
}

// A weekly pack may name two pictures: one for as long as it brings a new car, and one for afterwards.
std::string Offer::ChooseIcon() const {
  const std::vector<std::string_view> icons = Split(_record->iconImage, ",");
  // Any other type gets the text uncut, even if it contains a comma.
  if (Type() != TOfferType::weekly_pack || icons.size() < 2) return _record->iconImage;
  // A single car model that the player lacks is enough for the first picture.
  const bool hasNewCar = std::ranges::any_of(
      RewardCars(), [](const RewardCar& car) { return !Profile::HasCarModel(car.model); });
  return std::string(icons[hasNewCar ? 0 : 1]);
}

const std::vector<RewardCar>& Offer::RewardCars() const {
  // Looked up on first use and then kept, so a later change to the rewards would not show here.
  if (!_rewardCars) _rewardCars = RewardsManager::TryGetRewardCars(Rewards(), true);
  return *_rewardCars;
}

int Offer::SubscriptionDays() const { return _record->subscriptionTime / secondsPerDay; }

std::string Offer::PriceLabel() const {
  if (IsFree()) return OffersHelper::FreePriceLocalizedString();
  // A price that can't be reduced to a single currency gives an empty label.
  const std::optional<CashAmount> price = ShopItemPrice::GetPrice(_cost).TryExtractSingleCurrency();
  return price ? Format("{0} {1}", Upward<TextTags>::Get().GetCurrencySpriteTag(ToText(price->type)),
                        price->amount)
               : std::string();
}

AnalyticEventOffer::Data Offer::ForAnalytics() const {
  auto product = [](const ShopItemPtr& item) -> std::optional<AnalyticEventOffer::StoreProduct> {
    const std::optional<CashAmount> price = ShopItemPrice::GetPrice(item).TryExtractSingleCurrency();
    if (!price) return std::nullopt;
    return AnalyticEventOffer::StoreProduct{item->id, ToText(price->type), float(price->amount)};
  };
  // The time left is reported just for offers that have a period; without one it stays empty,
  // which differs from 0 for one that has run out.
  return {Id(), IsFree(), HasActivePeriod() ? std::optional(GetLeftTimeSeconds()) : std::nullopt,
          product(_cost), product(_costOptional)};
}

// --- time ---

TimeSpan Offer::GetStatusLeftTimeSpan(const schema::TOfferStatus& status) {
  // Cut off at zero, so an offer past its end has exactly 0 left, which IsStatusExpired compares
  // against.
  return std::max(FromUnixTimeStampSeconds(status.time + status.activePeriod) - UnbiasedTime::Now(),
                  TimeSpan(0));
}

float Offer::GetStatusLeftTimeSeconds(const schema::TOfferStatus& status) {
  return float(TotalSeconds(GetStatusLeftTimeSpan(status)));
}

bool Offer::IsStatusExpired(const schema::TOfferStatus& status) {
  // The period must be checked as well: without one, the time left says nothing, and the state
  // alone decides.
  return status.state == schema::TOfferState::expired ||
         (HasStatusActivePeriod(status) && GetStatusLeftTimeSpan(status) == TimeSpan(0));
}

TimeSpan Offer::GetPurchaseCooldownLeftTimeSpan() const {
  // A purchased offer waits until the next midnight, less a millisecond; otherwise there is no
  // wait.
  return IsPurchased() ? std::max(GetTimeToMidnight() - std::chrono::milliseconds(1), TimeSpan(0))
                       : TimeSpan(0);
}

// --- opening by itself ---

std::vector<std::string> Offer::AutoOpenScreenTypes() const {
  return {Type() == TOfferType::grow_invest_pack ? "CampaignChapterScreen" : "GarageScreen"};
}

int64_t Offer::LastAutoOpenTimestamp() const {
  return Profile::Client().offerData->offerIdToLastAutoOpenTimestamp[Id()];
}

bool Offer::IsAutoOpenedPerDay() const {
  // A super offer counts as already opened at any time, whatever timestamp is stored.
  return IsSuperOffer() || IsNewDayTimestamp(LastAutoOpenTimestamp());
}

void Offer::SetAutoOpenedPerDay(bool isOpened) const {
  // Without the map in the profile nothing is recorded or saved.
  if (!Profile::Client().offerData->offerIdToLastAutoOpenTimestamp.IsSet()) return;
  auto& openings = Profile::Client().offerData.Edit().offerIdToLastAutoOpenTimestamp.Edit();
  if (isOpened)
    openings[Id()] = UnbiasedTime::ToUnixSeconds();
  else
    openings.erase(Id());
  // Saves after both branches, as forgetting an opening changes the profile too.
  Profile::Instance()->SaveProfile();
}

}  // namespace zr
