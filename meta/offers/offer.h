#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/shop/shop_items.h"
#include "schema/types/offers.h"
#include "services/events/economy/analytic_event_offer.h"

namespace zr {

// One offer that the game server has granted: its status joined with the configuration's record of its kind. Offers
// are made anew at every update, so one that is kept goes stale. It is sold by the shop item that has the record's id,
// and at its second price by the one with "_optional" after that.
class Offer {
 public:
  explicit Offer(std::shared_ptr<schema::TOfferStatus> status);

  // Gives a dated offer the period of its record, and any offer without rewards those of its record, which may be null.
  // False, with an error, when the dates can't be read.
  static bool InitStatus(schema::TOfferStatus& status, const schema::TOffer* record);
  static bool HasStatusActivePeriod(const schema::TOfferStatus& status) { return status.activePeriod > 0; }
  static bool IsStatusExpired(const schema::TOfferStatus& status);
  static TimeSpan GetStatusLeftTimeSpan(const schema::TOfferStatus& status);  // never negative
  static float GetStatusLeftTimeSeconds(const schema::TOfferStatus& status);

  // --- what the server says ---
  const schema::TOfferStatus& Status() const { return *_status; }
  const std::string& Id() const { return _status->id; }
  schema::TOfferType Type() const { return _status->type; }
  const ItemList& Rewards() const { return _status->rewards; }
  const std::vector<RewardCar>& RewardCars() const;
  // What the campaign bonus pack pays for one race, and what it has left to pay.
  const ItemList& GetOneBonusRewards() const { return _status->bonusRewardsPerRace; }
  const ItemList& GetRemainBonusRewards() const { return _status->bonusRewardsRemaining; }
  bool IsSuperOffer() const { return Type() == schema::TOfferType::super_offer; }
  bool IsAvailable() const { return _status->state == schema::TOfferState::available; }
  bool IsPurchased() const { return _status->state == schema::TOfferState::purchased; }
  void MarkPurchased() {
    _status->state = schema::TOfferState::purchased;
  }  // here only, until the next update

  // --- what the configuration says; everything is empty or 0 when it has no record ---
  const schema::TOffer* PrefabData() const {
    return static_cast<const std::shared_ptr<schema::TOffer>&>(_record).get();
  }
  const std::string& Name() const { return _record->name; }
  const std::string& Description() const { return _record->description; }
  const std::string& MarketingText() const { return _record->marketingText; }
  const std::string& Trigger() const { return _record->trigger; }
  const std::string& Group() const { return _record->group; }
  const std::string& Template() const { return _record->template_; }  // how a super offer is presented
  const std::string& IconId() const { return _iconId; }
  const ItemList& BonusRewards() const { return _record->bonusRewards; }
  const ItemList& DailyRewards() const { return _record->dailyRewards; }
  int DailyRewardsDurationDays() const { return _record->dailyRewardsDurationDays; }
  int SubscriptionDays() const;  // whole ones

  // --- prices ---
  const ShopItemPtr& Cost() const { return _cost; }  // may be null
  const ShopItemPtr& CostOptional() const { return _costOptional; }
  // The id of the item that sells it. A free offer, which none sells, is reported under it too.
  const std::string& ProductId() const { return _record->id; }
  std::string PriceLabel() const;
  AnalyticEventOffer::Data ForAnalytics() const;
  bool IsFree() const { return _record->free; }
  bool IsBGroup() const { return _record->testGroup == "B"; }  // it shows its discount as a value
  float DiscountPercent() const { return Clamp01(float(_record->discountPercent)); }  // as a fraction
  int DiscountValue() const { return ToInteger<int>(*_record->discountValue); }
  // The record has one discount for both variants.
  float DiscountPercentOptional() const { return DiscountPercent(); }
  int DiscountValueOptional() const { return DiscountValue(); }

  // --- time ---
  bool HasActivePeriod() const { return HasStatusActivePeriod(*_status); }
  int64_t StartTimestamp() const { return _status->time; }  // Unix seconds
  int ActivePeriodSeconds() const { return _status->activePeriod; }
  bool IsExpired() const { return IsStatusExpired(*_status); }
  TimeSpan GetLeftTimeSpan() const { return GetStatusLeftTimeSpan(*_status); }
  float GetLeftTimeSeconds() const { return GetStatusLeftTimeSeconds(*_status); }
  TimeSpan GetPurchaseCooldownLeftTimeSpan() const;  // a bought offer can come back tomorrow

  // --- opening by itself ---
  std::vector<std::string> AutoOpenScreenTypes() const;  // class names of the screens over which it may
  int64_t LastAutoOpenTimestamp() const;                 // Unix seconds; 0: never
  bool IsAutoOpenedEver() const { return LastAutoOpenTimestamp() > 0; }
  bool IsAutoOpenedPerDay() const;  // always true for a super offer
  void SetAutoOpenedPerDay(bool isOpened) const;

 private:
  std::string ChooseIcon() const;

  std::shared_ptr<schema::TOfferStatus> _status;
  schema::Field<std::shared_ptr<schema::TOffer>> _record;
  ShopItemPtr _cost, _costOptional;
  mutable std::optional<std::vector<RewardCar>> _rewardCars;
  std::string _iconId;
};

using OfferPtr = std::shared_ptr<Offer>;

}  // namespace zr
