/*
 * Picks the running subscription from the profile's server half and remembers it, with its card's
 * id and its owner, in WorldState. The card and skin questions go through that choice, because
 * making it is what brings the remembered id up to date.
 */
#include "server/profile/subscription_state.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

struct SettledSubscription {
  schema::Bytes profileId;  // whose subscription it is
  std::shared_ptr<schema::Subscription> active;
  std::string cardId;  // of the last active one
};

}  // namespace

std::shared_ptr<schema::Subscription> SubscriptionState::ActiveSubscription() {
  SettledSubscription& settled = WorldState<SettledSubscription>();
  // Another account must not inherit the choice or the card, so a different profile id empties the
  // record.
  if (settled.profileId != *Profile::Server().profileId)
    settled = {.profileId = *Profile::Server().profileId};
  // A subscription that is active stays so during its last second, in which it would no longer be picked.
  const int32_t now = UnbiasedTime::ToUnixSeconds();
  if (settled.active && settled.active->expirationTime >= now) return settled.active;
  for (const auto& subscription : Profile::Server().subscriptions) {
    if (subscription->expirationTime <= now) continue;
    settled.cardId = subscription->id;
    return settled.active = subscription;
  }
  // The card id stays, which is how CurrentCard still finds the last card after expiry.
  return settled.active = nullptr;
}

std::shared_ptr<schema::MonthlyCard> SubscriptionState::CurrentCard() {
  const auto& cards = RemotePrefabsManager::Prefabs().subscriptions;
  if (cards.empty()) {
    LogError("Cannot find any subscription in remote prefab `subscriptions`");
    return nullptr;
  }
  // Called for its effect on cardId.
  ActiveSubscription();
  const auto card =
      FindRecord(cards, &schema::MonthlyCard::shopItemId, WorldState<SettledSubscription>().cardId);
  return card ? card : cards->front();
}

bool SubscriptionState::IsSubscriptionSkin(schema::CarBaseId car) {
  // The list is checked first, since CurrentCard returns null for an empty one and is dereferenced
  // here.
  return !RemotePrefabsManager::Prefabs().subscriptions.empty() && Contains(*CurrentCard()->cars, car);
}

}  // namespace zr
