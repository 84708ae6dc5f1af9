/*
 * Turns lists of statuses into the two lists of offers that the game reads. Pushes, profile
 * updates and replies all end in UpdateOffers, which filters the statuses, rebuilds the bought
 * offers and hands over to UpdateCurrentOffers for the current ones. Those lists live in the world
 * state, while the super offers, the daily offer and the request flags belong to the component.
 * OnFrame closes the loop by asking the server again when a current offer has expired. Listeners
 * of onUpdateOffers hear of a change once both lists are ready.
 */
#include "meta/offers/offers_helper.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/saves/local_saves.h"
#include "foundation/upward/game_server_link.h"
#include "meta/upward/offer_screens.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/offers.h"
#include "schema/find_record.h"
#include "schema/types/offers_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/upward/offer_updates.h"
#include "services/ab_tests/remote_ab_testing.h"
#include "services/events/economy/analytic_event_offer.h"

namespace zr {

template struct Registered<OffersHelper>;

namespace {

// This object, not the component, receives the server's pushes, so there is a receiver even when
// no component exists. deferredPushes holds them in order of arrival until OnEnabled applies them.
struct OfferLists : Living, OfferUpdates {
  std::vector<OfferPtr> current, purchased;
  std::vector<schema::TOfferStatusUpdateEvent> deferredPushes;

  void OnUpdateEvent(const schema::TOfferStatusUpdateEvent& event) override {
    OffersHelper::OnUpdateEvent(event);
  }
};

void SortOffersByPriority(std::vector<OfferPtr>& offers) {
  const OffersSettings::Types order = OffersSettings::PrioritiesList();
  // The sort key is the type's index in the order, or -1 when it is missing: with the order A, B,
  // the offers B, X, A become X, A, B. The sort must be stable so that offers of one type don't
  // change places at each update.
  std::ranges::stable_sort(offers, {}, [&](const OfferPtr& offer) {
    const auto found = std::ranges::find(order, offer->Type());
    return found == order.end() ? -1 : found - order.begin();
  });
}

// Reports the offers that are new on this device, and forgets those that have gone.
void RememberStartedOffers() {
  LocalSavesData& saves = LocalSaves::Saves();
  for (const OfferPtr& offer : OffersHelper::CurrentOffers())
    if (AddOnce(saves.startedOffers, offer->Id()))
      AnalyticEventOffer::LogServerOfferActivatedEvent(offer->ForAnalytics());
  // The ids are checked against the current list as it stands after all removals. An offer that
  // leaves and comes back is therefore reported as started again.
  for (std::vector<std::string>* ids : {&saves.startedOffers, &saves.shownShopOffers})
    std::erase_if(*ids, [](const std::string& id) { return !OffersHelper::FindOfferById(id); });
  LocalSaves::Save();
}

}  // namespace

void OffersHelper::Describe(FieldTable& table) {
  table.Field("freePriceLocalize", &OffersHelper::freePriceLocalize);
}

const std::vector<OfferPtr>& OffersHelper::CurrentOffers() { return WorldState<OfferLists>().current; }

const std::vector<OfferPtr>& OffersHelper::CurrentPurchasedOffers() {
  return WorldState<OfferLists>().purchased;
}

Ref<DailyVaziruruOffer> OffersHelper::GetDailyVaziruruOffer() {
  return Instance() ? &Instance()->_dailyVaziruruOffer : nullptr;
}

std::string OffersHelper::FreePriceLocalizedString() {
  return Localize(Instance() ? Instance()->freePriceLocalize : "Free");
}

// Listeners aren't told of this; onUpdateOffers is next raised when an update arrives.
void OffersHelper::Reset() {
  WorldState<OfferLists>().current.clear();
  WorldState<OfferLists>().purchased.clear();
}

// --- where the statuses come from ---

void OffersHelper::ListenToServer() { Upward<OfferUpdates>::Offer(&WorldState<OfferLists>()); }

void OffersHelper::OnUpdateEvent(const schema::TOfferStatusUpdateEvent& event) {
  // Applying an update needs the component's own members, so without one the push can only be
  // stored.
  if (Ref<OffersHelper> helper = Instance())
    helper->UpdateOffers(event.offerStatusList);
  else
    WorldState<OfferLists>().deferredPushes.push_back(event);
}

void OffersHelper::OnEnabled() {
  SingletonWhileEnabled::OnEnabled();
  // The queue is emptied before the loop, so the loop runs over a list that nothing else can
  // change. Each push replaces the offers of the one before, so the order of arrival has to be
  // kept. The base class goes first because the update looks the component up through Instance().
  for (const auto& event : std::exchange(WorldState<OfferLists>().deferredPushes, {}))
    UpdateOffers(event.offerStatusList);
  Profile::onProfileUpdate.Add(this, &OffersHelper::OnProfileUpdate);
  GameServerLink::onSyncSuccess.Add(this, &OffersHelper::OnProfileUpdate);
}

void OffersHelper::OnDisabled() {
  SingletonWhileEnabled::OnDisabled();
  Profile::onProfileUpdate.Remove(this, &OffersHelper::OnProfileUpdate);
  GameServerLink::onSyncSuccess.Remove(this, &OffersHelper::OnProfileUpdate);
}

// A synchronisation replaces the profile before the configuration, which may not know the new offers yet. So they are
// read when it is complete.
void OffersHelper::OnProfileUpdate() {
  // A call that comes while saving isn't allowed is dropped, not queued. The handler also listens
  // to onSyncSuccess, which gives it another chance once the synchronisation is through.
  if (ProfileSaveLoad::savingToServerAllowed) UpdateOffers(Profile::Server().offerStatusList);
}

void OffersHelper::OnFrame() {
  constexpr double secondsBetweenLooks = 1;
  if (Time::Now() <= _updateTimer) return;
  // The expired offer stays in the list until an answer removes it, so this asks again about every
  // second until then. RequestUpdateOffers ignores the calls made while a request is under way.
  if (std::ranges::any_of(CurrentOffers(), &Offer::IsExpired)) RequestUpdateOffers();
  _updateTimer = Time::Now() + secondsBetweenLooks;
}

void OffersHelper::TryUpdateOffers() {
  if (Ref<OffersHelper> helper = Instance()) helper->RequestUpdateOffers();
}

void OffersHelper::RequestUpdateOffers() {
  // Tests and sets the flag in one step. Only OnComplete clears it, so it has to run after
  // failures too, or no later request would ever be sent.
  if (std::exchange(_requestingUpdateOffers, true)) return;
  _updateRequestState = UpdateRequestState::RequestSent;
  server::GetAvailableOffers()
      .OnResult(this, [this](const schema::TAvailableOffersResponse& reply) { UpdateOffers(reply.offers); })
      .OnComplete(this, [this] {
        _requestingUpdateOffers = false;
        _updateRequestState =
            UpdateRequestState::ResponseProcessed;  // also after a failure, which changes no offer
      });
}

// --- rebuilding the lists ---

void OffersHelper::UpdateOffers(const schema::Field<OfferStatuses>& statuses) {
  _updateRequestState = UpdateRequestState::ResponseReceived;
  // An absent list and an empty one differ: the first leaves the offers alone, the second removes
  // them all.
  if (statuses.IsSet()) {
    // The answer comes within the call, with the audiences that are known so far.
    RemoteABTesting::UpdateAndGetAudiences([&](const std::vector<std::string>& audiences) {
      const OfferStatuses shown = OffersFilter::FilterOffers(statuses, audiences);
      std::vector<OfferPtr>& purchased = WorldState<OfferLists>().purchased;
      // The bought offers are rebuilt first because UpdateCurrentOffers notifies the listeners,
      // who may read both lists. They are taken from the filtered statuses, so a bought offer that
      // has expired is missing here too.
      purchased.clear();
      for (const auto& status :
           FindRecords(shown, &schema::TOfferStatus::state, schema::TOfferState::purchased))
        purchased.push_back(std::make_shared<Offer>(status));
      UpdateCurrentOffers(shown);
    });
  }
  _updateRequestState = UpdateRequestState::ResponseProcessed;
}

void OffersHelper::FilterConcurrentOffers(OfferStatuses& statuses) {
  // Bought starter offers count as well, since UpdateCurrentOffers removes bought ones only after
  // this step.
  if (std::ranges::none_of(statuses, [](const auto& status) { return IsStarterOffer(status->type); })) return;
  std::erase_if(statuses, [](const auto& status) {
    const auto record =
        FindRecord(RemotePrefabsManager::Prefabs().offers, &schema::TOffer::id, status->offerPrefabId);
    // A daily offer stays if its record is unknown or doesn't ask it to wait.
    return IsDailyOffer(status->type) && record && record->afterStarterPacks;
  });
}

// 1. Daily offers give way to starter offers, and most bought offers leave.
// 2. The rest replace the current offers. Those that were there already keep their places.
// 3. They are sorted by priority, and those that may show only once a day and have done so leave.
// 4. The device's bookkeeping and the screens follow.
void OffersHelper::UpdateCurrentOffers(OfferStatuses statuses) {
  FilterConcurrentOffers(statuses);
  std::erase_if(statuses, [](const auto& status) {
    return status->state == schema::TOfferState::purchased &&
           !Contains(OffersSettings::filterPurchasedPassOfferTypes, *status->type);
  });

  std::vector<OfferPtr>& current = WorldState<OfferLists>().current;
  // Cleared only now, after the filter has used the old set to spare super offers from the car
  // rules.
  _superOffers.Clear();
  for (const auto& status : statuses) {
    const auto offer = std::make_shared<Offer>(status);
    // With A, B current and B, C arriving, B is replaced in its place and C is appended, giving A,
    // B, C; the removal below then takes out A. Keeping places matters because the stable sort
    // preserves them among equals.
    if (const auto old = std::ranges::find(current, offer->Id(), &Offer::Id); old != current.end())
      *old = offer;
    else
      current.push_back(offer);
    if (offer->IsSuperOffer()) _superOffers.Add(offer);
  }
  std::erase_if(current, [&](const OfferPtr& offer) {
    return !FindRecord(statuses, &schema::TOfferStatus::id, offer->Id());
  });
  _dailyVaziruruOffer.Update();

  SortOffersByPriority(current);
  // Only the offer leaves, not the server's status, so a later update can bring it back once the
  // daily mark no longer holds.
  std::erase_if(current, [](const OfferPtr& offer) {
    return Contains(OffersSettings::showOncePerRepeatPeriodTypes, offer->Type()) &&
           offer->IsAutoOpenedPerDay();
  });

  RememberStartedOffers();
  // Comes after the last change to the list, so that listeners see it sorted and complete.
  onUpdateOffers.SafetyInvoke();
  if (HasOfferOfType(schema::TOfferType::weekly_pack)) Upward<OfferScreens>::Get().PrepareWeeklyPack();
}

}  // namespace zr
