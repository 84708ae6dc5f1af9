/*
 * Takes one collection through its whole life: filled, completed, completed again across a lost
 * connection, and emptied or refilled by a new profile half with and without an inventory.
 */
#include "meta/cards/card_collection_manager.h"
#include "meta/inventory/inventory.h"
#include "meta/modes/tests/progression_test.h"
#include "schema/types/collections.h"

namespace zr {
namespace {

using CardsTest = ProgressionTest;

TEST_F(CardsTest, ACollectionTakesItsCardsAndPaysOnceEvenWhenTheConnectionDrops) {
  CardCollectionManager& cards = *CardCollectionManager::Instance();
  // Both edits must come before InitIfNeeded, which reads the records once. The blank must not
  // stop the card from being found.
  Config().collections[0]->cardIds.Edit().back() += " ";
  Config().collections[1]->cardIds.Edit().push_back("nowhere");
  cards.InitIfNeeded();
  EXPECT_EQ(log.Take("Can't find card with id >nowhere<"), 1);
  const std::vector<std::string> street{"card_slugward", "card_whiskdash", "card_boxbolter"};
  Give({"card_slugward", "card_gillrider"});
  EXPECT_FALSE(cards.HasReadyToCollectCollections(schema::TCollectionType::Set));
  Give(street);
  EXPECT_TRUE(cards.HasReadyToCollectCollections(schema::TCollectionType::Set));

  const int gears = Profile::Gears();
  cards.TryToCompleteCollection("street_cards");
  AwaitServer();
  const int prize = Profile::Gears() - gears;
  EXPECT_GT(prize, 0);
  // Given twice and taken once, so 2 - 1 = 1; card_gillrider isn't in the collection and keeps its
  // 1, while card_whiskdash falls from 1 to 0.
  EXPECT_EQ(cards.GetCardById("card_slugward")->count, 1);
  EXPECT_EQ(cards.GetCardById("card_gillrider")->count, 1);
  EXPECT_FALSE(cards.GetCardById("card_whiskdash")->IsObtained());

  Give(street);
  log.Allow("Unable to complete collection");
  cards.TryToCompleteCollection("street_cards");
  ASSERT_NO_FATAL_FAILURE(DropConnection(Drop::AfterRequest));
  // Still ready after the reconnection means the request had no effect and is sent again;
  // otherwise it has been carried out already.
  if (cards.HasReadyToCollectCollections(schema::TCollectionType::Set))
    cards.TryToCompleteCollection("street_cards");
  AwaitServer();
  // One prize from each completion; a third would mean that the dropped request had been paid
  // twice.
  EXPECT_EQ(Profile::Gears(), gears + 2 * prize);
  EXPECT_EQ(cards.SpecialCollections()[0].numTimesCompleted, 2);
  EXPECT_FALSE(cards.HasReadyToCollectCollections(schema::TCollectionType::Set));

  // Another device has used up the last cards, or the account is another one.
  Give(street);
  const auto half = schema::Copy(Profile::Server());
  half->collectionCards = {};
  half->notClaimedCards = {};
  half->achievementRewardReceived = {};
  SetServerHalf(half);
  EXPECT_FALSE(cards.HasReadyToCollectCollections(schema::TCollectionType::Set));
  EXPECT_FALSE(cards.GetCardById("card_whiskdash")->everHad);

  // Without an inventory the manager has to read the counts from the profile itself.
  DestroyNow(Inventory::Instance());  // as in the scene in which the game logs in
  const auto later = schema::Copy(*half);
  for (const std::string& card : street) later->collectionCards.Edit()[card] = 1;
  SetServerHalf(later);
  EXPECT_TRUE(cards.HasReadyToCollectCollections(schema::TCollectionType::Set));
}

}  // namespace
}  // namespace zr
