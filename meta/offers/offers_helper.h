#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "meta/offers/daily_vaziruru_offer.h"
#include "meta/offers/offers_filter.h"
#include "meta/offers/offers_settings.h"
#include "meta/offers/super_offers.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TOfferStatusUpdateEvent;
}

namespace zr {

// Keeps the offers that the player can see now, in the order of their priority. Every list of statuses that the game
// server sends, in a profile, a reply or a push, replaces them. The component stands in the garage; the lists outlive
// it, and pushes that arrive while it is away wait for it.
class OffersHelper : public SingletonWhileEnabled<OffersHelper> {
 public:
  enum class UpdateRequestState { RequestSent, ResponseReceived, ResponseProcessed };

  static inline Notification<> onUpdateOffers;

  // --- settings ---
  std::string freePriceLocalize = "Free";  // the price label of free offers

  // --- keeping the offers current ---
  static void ListenToServer();  // once, at the start of the program
  static void OnUpdateEvent(const schema::TOfferStatusUpdateEvent& event);
  static void TryUpdateOffers();  // asks the server if the component is there
  void RequestUpdateOffers();     // unless a request is under way
  void UpdateOffers(const schema::Field<OfferStatuses>& statuses);  // an absent list changes nothing
  // While there is a starter offer, takes out the daily offers that wait for the starter offers to end.
  static void FilterConcurrentOffers(OfferStatuses& statuses);
  static void Reset();  // for another account
  UpdateRequestState RequestState() const { return _updateRequestState; }

  // --- the offers; one that isn't found is null ---
  static const std::vector<OfferPtr>& CurrentOffers();
  static const std::vector<OfferPtr>& CurrentPurchasedOffers();
  const SuperOffers& GetSuperOffers() const { return _superOffers; }
  static Ref<DailyVaziruruOffer> GetDailyVaziruruOffer();
  static std::string FreePriceLocalizedString();

  static OfferPtr FindOfferById(std::string_view id);
  static OfferPtr GetOfferByType(schema::TOfferType type);
  static bool HasOfferOfType(schema::TOfferType type) { return GetOfferByType(type) != nullptr; }
  static OfferPtr GetPurchasedOfferByType(schema::TOfferType type);
  static std::shared_ptr<schema::TOffer> GetOfferPrefabByType(schema::TOfferType type);
  static bool IsStarterOffer(schema::TOfferType type);
  static bool IsDailyOffer(schema::TOfferType type);
  static bool IsWeeklyOffer(schema::TOfferType type);
  // The first of these types that can be bought. On the days that its trigger names, the weekly pack goes first.
  static OfferPtr GetCurrentPriorityOffer(const OffersSettings::Types& types);
  // The id of an offer with that car which the player has been shown in this run; empty when there is none.
  static std::string GetOfferForBuyCar(schema::CarModel model);
  static std::string GetOfferForBuyCar(schema::CarBaseId car);

  // --- showing them; a null offer is ignored ---
  // Opens an event's exclusive offer for the car, once a day, or for its parts.
  static void TryShowExclusiveOffer(schema::CarBaseId car, bool searchCarParts);
  static void OnOfferViewed(const OfferPtr& offer);
  static void OnShopOfferViewed(const OfferPtr& offer);
  static void OnOfferAutoOpening(const OfferPtr& offer);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override { RequestUpdateOffers(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnProfileUpdate();
  void UpdateCurrentOffers(OfferStatuses statuses);

  SuperOffers _superOffers;
  DailyVaziruruOffer _dailyVaziruruOffer;
  bool _requestingUpdateOffers = false;
  double _updateTimer = 0;  // game time of the next look for expired offers
  UpdateRequestState _updateRequestState = UpdateRequestState::RequestSent;
};

}  // namespace zr
