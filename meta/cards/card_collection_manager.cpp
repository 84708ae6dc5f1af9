/*
 * Joins the configured card records with the car each one shows and with the player's profile, and
 * counts per collection how many of its cards are held. Cards are built before collections,
 * because a collection finds its cards by id and shares the same objects; a count changed on a
 * card therefore shows in its collections after the next recount. Later profile updates refresh
 * the cards, then either hand over to the inventory or recount here. Completing a collection
 * changes nothing here until the server has agreed.
 */
#include "meta/cards/card_collection_manager.h"

#include <algorithm>
#include <ranges>

#include "foundation/text/text.h"
#include "meta/inventory/inventory.h"
#include "schema/rows.h"
#include "schema/types/collections.h"
#include "schema/types/collections_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/car_calls.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_objective.h"

namespace zr {

template struct Registered<CardCollectionManager>;

schema::TCollectionType CardCollectionManager::InternalCollection::CollectionType() const {
  return baseCollection->type;
}

// Other types become ready again as soon as a full set is held, however often they were completed.
bool CardCollectionManager::InternalCollection::IsReadyToCollect() const {
  return cardsOwn >= CardsNeeded() &&
         (CollectionType() != schema::TCollectionType::Grand || numTimesCompleted == 0);
}

void CardCollectionManager::InternalCollection::UpdateCollection() {
  numTimesCompleted = Profile::Server().completeCollections[*baseCollection->id];
  // Counts different cards, not copies: counts of 3, 0 and 1 give 2.
  cardsOwn = int(std::ranges::count_if(cards, &InternalCollectionCard::IsObtained));
}

void CardCollectionManager::InitIfNeeded() {
  // The flag is set before the work, so a second call neither fills the lists twice nor adds a
  // second profile listener.
  if (std::exchange(_isInited, true)) return;
  InitCards();
  InitCollections();
  Profile::onProfileUpdate.Add(this, [this] {
    // The inventory keeps its cards up to date only for those who ask it to. There is none while the game logs in.
    const Ref<Inventory> inventory = Inventory::Instance();
    // The profile names no cards that have gone, or were another account's.
    for (const CardPtr& card : _allCards)
      if (!inventory || Profile::Server().collectionCards[*card->baseCard->id] == 0)
        UpdateCardNewStatus(*card);
    // The loop above left alone the cards the profile still holds; with an inventory, their counts
    // are left to this load.
    if (inventory)
      inventory->collectionCards.Load(Profile::Server());
    else
      UpdateCollections();
  });
}

void CardCollectionManager::InitCards() {
  for (const auto& record : RemotePrefabsManager::Prefabs().collectionCards) {
    auto card = std::make_shared<InternalCollectionCard>(InitNewCard(record));
    const bool hasTier = card->tier != schema::CarTier::None,
               hasModel = card->carModel != schema::CarModel::None;
    // A car missing from the catalogue leaves both values at None, so such a card logs both
    // reasons below and enters neither list.
    if (hasTier && hasModel) {
      _allCards.push_back(card);
      _cardsById.emplace(Trim(record->id), card);
      continue;
    }
    LogError("Cant add card: {0}", record->id);
    if (!hasTier) LogError("BAD TIER: {0}", record->id);
    if (!hasModel) LogError("BAD MODEL: {0}", record->id);
  }
}

void CardCollectionManager::InitCollections() {
  for (const auto& record : RemotePrefabsManager::Prefabs().collections) {
    // The reference is good only until the next emplace_back, which may move the elements.
    InternalCollection& collection = _collections.emplace_back(InternalCollection{.baseCollection = record});
    for (const std::string& id : record->cardIds) {
      // An unknown id is left out and no longer needed: of three ids with one unknown, two cards
      // complete the collection.
      if (CardPtr card = GetCardById(id))
        collection.cards.push_back(card);
      else
        LogError("Can't find card with id >{0}< in internal cards!", id);
    }
    collection.UpdateCollection();
  }
}

CardCollectionManager::CardPtr CardCollectionManager::GetCardById(std::string_view id) const {
  auto found = _cardsById.find(Trim(id));
  return found == _cardsById.end() ? nullptr : found->second;
}

// --- cards ---

CardCollectionManager::InternalCollectionCard CardCollectionManager::InitNewCard(
    std::shared_ptr<schema::CollectionCard> record) {
  InternalCollectionCard card{.baseCard = record};
  if (CarInfo::DataPtr car = CarInfo::GetDataById(*record->carId)) {
    card.carModel = car->model;
    card.tier = car->tier;
  } else {
    // The card is still returned, with model and tier None; leaving it out is up to InitCards.
    LogError("Can't find car for collection card with baseId = {0}. Skipping", *record->carId);
  }
  if (auto series = FindRow(RemotePrefabsManager::Prefabs().collectionsTobrin, &schema::CollectionTobrin::id,
                            record->series)) {
    card.seriesName = series->name;
    card.seriesIconId = series->iconId;
  }
  UpdateCardNewStatus(card);
  return card;
}

void CardCollectionManager::UpdateCardNewStatus(InternalCollectionCard& card) {
  card.count = Profile::Server().collectionCards[*card.baseCard->id];
  card.everHad = IsCardEverHad(card.baseCard->id);
  card.isNew = IsCardNew(card.baseCard->id);
}

// Neither mark depends on the count, so a card can have been had while none is left.
bool CardCollectionManager::IsCardEverHad(const std::string& cardId) {
  return Profile::HasOneTimeReward(cardId) || IsCardNew(cardId);
}
bool CardCollectionManager::IsCardNew(const std::string& cardId) {
  return Profile::Server().notClaimedCards->contains(cardId);
}
bool CardCollectionManager::HasNotClaimedCards() { return !Profile::Server().notClaimedCards.empty(); }

// --- from the inventory ---

void CardCollectionManager::AddCard(std::string_view cardId, int count) {
  for (const CardPtr& card : _allCards | std::views::reverse) {
    if (card->baseCard->id != cardId) continue;
    // Tests the old count, so it must come before the new one is stored.
    if (!card->IsObtained()) {
      card->everHad = IsCardEverHad(card->baseCard->id);
      card->isNew = IsCardNew(card->baseCard->id);
    }
    // A total, not an addition: 2 given for a card that had 1 leaves 2.
    card->count = count;
    return UpdateCollections();
  }
}

// Leaves cardsOwn and everHad as they were and tells nobody, so the caller must bring in new
// counts and then call UpdateCollections.
void CardCollectionManager::ResetCardsNumbers() {
  for (const CardPtr& card : _allCards) {
    card->count = 0;
    card->isNew = IsCardNew(card->baseCard->id);
  }
}

void CardCollectionManager::UpdateCollections() {
  // All collections are recounted before the notice goes out, so no listener sees a mix of old and
  // new numbers.
  for (InternalCollection& collection : _collections) collection.UpdateCollection();
  onUpdateCollections.SafetyInvoke();
}

// --- collections ---

bool CardCollectionManager::HasReadyToCollectCollections(schema::TCollectionType type) const {
  return std::ranges::any_of(_collections, [&](const InternalCollection& collection) {
    return collection.CollectionType() == type && collection.IsReadyToCollect();
  });
}

void CardCollectionManager::TryToCompleteCollection(const std::string& collectionId) {
  constexpr auto objective = AnalyticEventObjective::ObjectiveType::Collection;
  LogInfo("Sending complete collection response");
  AnalyticEventObjective::CompleteBefore(objective);
  server::CompleteCollection({.collectionId = collectionId})
      .OnResult(this, [this](const schema::TCompleteCollectionResponse& reply) {
        if (reply.code != schema::TCompleteCollectionResponseCode::ok)
          return LogError("OnCompleteCollectionResponse: Unable to complete collection. Code is {0}",
                          *reply.code);
        ResetCardsNumbers();  // the new profile brings back the counts of the cards that are left
        LogInfo("OnCompleteCollectionResponse: collection completed!");
        SetServerHalf(reply.serverProfile);
        UpdateCollections();
        AnalyticEventObjective::Complete(objective);
      });
}

}  // namespace zr
