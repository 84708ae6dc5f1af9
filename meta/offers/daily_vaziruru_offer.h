#pragma once

#include <memory>
#include <string>

#include "meta/offers/offer.h"
#include "schema/types/shop.h"

namespace zr {

// The offer that delivers Coin every day for some days: the offer while it is on sale, and the player's delivery
// once it is bought. The shop claims a day's amount with server::ClaimDailyVaziruruOfferReward. Days are UTC days.
class DailyVaziruruOffer : public Living {
 public:
  DailyVaziruruOffer();
  void Update();  // the current offers have changed

  bool IsEnabled() const { return _offer || IsActive(); }
  bool IsActive() const { return _subscription && !LastDayRewardIsClaimed(); }
  bool LastDayRewardIsClaimed() const;
  const std::string& ShopItemId() const { return _shopItemId; }

  int CountDays() const;
  int DailyRewardVaziruru() const { return _dailyRewards.vaziruru; }
  int DailyRewardVaziruruTotal() const { return CapAmount(int64_t(DailyRewardVaziruru()) * CountDays()); }

  bool CanClaim() const;
  int CountRewards() const;  // days that wait to be claimed; missed ones add up
  int CurrentRewardVaziruru() const { return CapAmount(int64_t(DailyRewardVaziruru()) * CountRewards()); }

  static int TimeInSecToClaim();
  // Without a delivery these are 0 and the year 1970.
  int TimeInSecToExpiration() const;
  DateTime LastTimeRewardReceived() const;  // the start until something is claimed
  DateTime TimeExpiration() const { return FromUnixTimeStampSeconds(_subscription->expirationTimeSec); }

 private:
  void OnUpdateSubscriptions();

  OfferPtr _offer;
  Currencies _dailyRewards;
  std::string _shopItemId;
  schema::Field<std::shared_ptr<schema::TDailyRewardSubscription>> _subscription;
};

}  // namespace zr
