/*
 * Combines two sources into one view: the offer on sale, fetched by Update, and the bought
 * delivery, looked up in the server profile on each profile update. Where both exist, rewards and
 * item id come from the delivery, but the duration from the offer. Claims are worked out by
 * comparing UTC days, not elapsed hours.
 */
#include "meta/offers/daily_vaziruru_offer.h"

#include <algorithm>

#include "foundation/time/calendar.h"
#include "meta/offers/offers_helper.h"
#include "schema/enumerations/shop.h"
#include "schema/find_record.h"
#include "server/profile/profile.h"

namespace zr {

DailyVaziruruOffer::DailyVaziruruOffer() {
  Profile::onProfileUpdate.Add(this, &DailyVaziruruOffer::OnUpdateSubscriptions);
}

void DailyVaziruruOffer::Update() {
  _offer = OffersHelper::GetOfferByType(schema::TOfferType::daily_hc);
  if (_offer) _shopItemId = _offer->ProductId();
  OnUpdateSubscriptions();
}

void DailyVaziruruOffer::OnUpdateSubscriptions() {
  // Cleared first, so that no old delivery survives when the profile isn't loaded or no longer has
  // one.
  _subscription = nullptr;
  if (!Profile::IsServerProfileLoaded()) return;
  _subscription =
      FindRecord(Profile::Server().dailyRewardSubscriptions, &schema::TDailyRewardSubscription::sourceType,
                 schema::TDailyRewardType::VaziruruDelivery);
  if (_subscription) _shopItemId = _subscription->sourceId;  // the offer itself leaves when it is bought
  if (_subscription || _offer)
    _dailyRewards =
        Currencies::FromItemsList(_subscription ? *_subscription->rewards : _offer->DailyRewards(), false);
}

int DailyVaziruruOffer::CountDays() const {
  if (_offer) return _offer->DailyRewardsDurationDays();
  // The division drops the part of a day and the 1 adds it back as a full one: a span of 6.5 days
  // gives 6 + 1 = 7.
  return _subscription ? (_subscription->expirationTimeSec - _subscription->startTimeSec) / secondsPerDay + 1
                       : 0;
}

bool DailyVaziruruOffer::LastDayRewardIsClaimed() const {
  // Both sides are cut to their day, so a claim at any hour of the expiration day is the last one.
  return _subscription && StartOfDay(TimeExpiration()) <=
                              StartOfDay(FromUnixTimeStampSeconds(_subscription->lastRewardReceivedSec));
}

bool DailyVaziruruOffer::CanClaim() const {
  // IsActive comes first because it also makes sure that there is a delivery to read.
  return IsActive() && !IsNewDayTimestamp(_subscription->lastRewardReceivedSec);
}

// As the game server counts them: until something is claimed, the first day waits too.
int DailyVaziruruOffer::CountRewards() const {
  if (!CanClaim()) return 0;
  // Bought on the 1st and unclaimed, on the 3rd it gives 2 + 1 = 3 rewards; last claimed on the
  // 1st, it gives 2. The expiration caps the count, so later days add nothing.
  const TimeSpan waited =
      StartOfDay(std::min(UnbiasedTime::Now(), TimeExpiration())) - StartOfDay(LastTimeRewardReceived());
  const bool wasClaimed = _subscription->lastRewardReceivedSec > 0;
  return int(std::chrono::duration_cast<std::chrono::days>(waited).count()) + (wasClaimed ? 0 : 1);
}

int DailyVaziruruOffer::TimeInSecToClaim() {
  return ToInteger<int>(TotalSeconds(GetTimeToMidnight() - TimeSpan(1)));
}

int DailyVaziruruOffer::TimeInSecToExpiration() const {
  return _subscription ? _subscription->expirationTimeSec - UnbiasedTime::ToUnixSeconds() : 0;
}

DateTime DailyVaziruruOffer::LastTimeRewardReceived() const {
  const int32_t claimed = _subscription->lastRewardReceivedSec;
  return FromUnixTimeStampSeconds(claimed < 1 ? *_subscription->startTimeSec : claimed);
}

}  // namespace zr
