#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct Collection;
struct CollectionCard;
}  // namespace zr::schema

namespace zr {

// Collection cards are inventory items that show a car. The player who holds every card of a collection can complete it,
// which takes the cards and pays its rewards. The lists are built when the hub first asks and never again; from then on
// the inventory keeps the counts.
class CardCollectionManager : public SingletonDontdestroy<CardCollectionManager> {
 public:
  struct InternalCollectionCard {
    std::shared_ptr<schema::CollectionCard> baseCard;
    // None, like the tier, when the catalogue lacks its car.
    schema::CarModel carModel = schema::CarModel::None;
    schema::CarTier tier = schema::CarTier::None;
    std::string seriesName, seriesIconId;
    int count = 0;
    bool everHad = false;
    bool isNew = false;  // the player has not looked at it yet

    bool IsObtained() const { return count > 0; }
  };
  using CardPtr = std::shared_ptr<InternalCollectionCard>;

  struct InternalCollection {
    std::shared_ptr<schema::Collection> baseCollection;
    std::vector<CardPtr> cards;
    int numTimesCompleted = 0;
    int cardsOwn = 0;

    schema::TCollectionType CollectionType() const;
    int CardsNeeded() const { return int(cards.size()); }
    bool IsReadyToCollect() const;  // a grand collection only once
    void UpdateCollection();
  };

  Notification<> onUpdateCollections;

  void InitIfNeeded();
  const std::vector<InternalCollection>& SpecialCollections() const { return _collections; }
  const std::vector<CardPtr>& CardsList() const { return _allCards; }
  CardPtr GetCardById(std::string_view id) const;  // blanks around the id don't matter; may be none

  // --- cards ---
  // Any card, to show it.
  static InternalCollectionCard InitNewCard(std::shared_ptr<schema::CollectionCard> record);
  static void UpdateCardNewStatus(InternalCollectionCard& card);  // reads its count and marks again
  static bool IsCardEverHad(const std::string& cardId);
  static bool IsCardNew(const std::string& cardId);
  static bool HasNotClaimedCards();

  // --- from the inventory ---
  void AddCard(std::string_view cardId, int count);
  void ResetCardsNumbers();
  void UpdateCollections();

  // --- collections ---
  bool HasReadyToCollectCollections(schema::TCollectionType type) const;
  void TryToCompleteCollection(const std::string& collectionId);

 private:
  void InitCards();
  void InitCollections();

  bool _isInited = false;
  std::vector<CardPtr> _allCards;
  std::map<std::string, CardPtr, std::less<>> _cardsById;  // trimmed; the first card of an id
  std::vector<InternalCollection> _collections;
};

}  // namespace zr
