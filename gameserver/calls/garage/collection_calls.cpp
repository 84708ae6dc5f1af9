/*
 * Answers the claims by which a player turns cars, skins, upgrades and achievements into collector
 * points, and those points into collector levels with rewards. Each claim finds its entry in the
 * prefab tables, checks that the player has earned it and hasn't claimed it before, records it,
 * and adds the points from the table. Claimed things and points share one progress record on the
 * player. Points are a running total that levels are compared with, not a currency that they use
 * up. Card collections work apart from this: they take the cards and grant rewards.
 */
#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/tickets.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/collections.h"
#include "schema/types/achievements.h"
#include "schema/types/achievements_calls.h"
#include "schema/types/ads_calls.h"
#include "schema/types/cars_calls.h"
#include "schema/types/collections_calls.h"
#include "schema/types/friends_calls.h"

// Collector points for cars, skins, upgrades and achievements, the collector levels that they earn, and card
// collections. The requests also name points and rewards, which are ignored.

namespace zr {
namespace {

using schema::TRpcMethod;

constexpr int collectorsListed = 100;

schema::TCollectionProgress& CollectionsOf(Player& player) {
  return player.Server().collectionProgress.Edit();
}
schema::TCollectorData& CollectorOf(Player& player) { return CollectionsOf(player).collectorData.Edit(); }

schema::TClaimCarModelResponseCode ClaimCarModel(Player& player, const schema::TClaimCarModelRequest& request,
                                                 schema::TClaimCarModelResponse& reply) {
  using enum schema::TClaimCarModelResponseCode;
  // The reply names the model before any check, so that a failed claim can be told apart too. The
  // other claims with a reply do the same.
  reply.carModel = *request.carModel;
  auto entry =
      FindRecord(player.prefabs.carsCollection, &schema::CarCollectionItem::carModel, request.carModel);
  if (!entry || !OwnsModel(player, request.carModel)) return no_car_model;
  // AddOnce both records the claim and tells whether it is new, so it has to be the last check
  // before the points are added. A repeated claim gets the same code here as a missing car.
  if (!AddOnce(CollectionsOf(player).claimedCars.Edit(), *request.carModel)) return no_car_model;
  CollectorOf(player).points.Edit() += entry->collectorPoints;
  return ok;
}

schema::TClaimCarSkinResponseCode ClaimCarSkin(Player& player, const schema::TClaimCarSkinRequest& request,
                                               schema::TClaimCarSkinResponse& reply) {
  using enum schema::TClaimCarSkinResponseCode;
  reply.carBaseId = *request.carBaseId;
  auto entry =
      FindRecord(player.prefabs.skinsCollection, &schema::SkinCollectionItem::carId, request.carBaseId);
  // Owning the model isn't enough here: the player must have this very car.
  if (!entry || !FindOwnedCar(player, request.carBaseId)) return no_car_skin;
  if (!AddOnce(CollectionsOf(player).claimedCarSkins.Edit(), *request.carBaseId)) return skin_already_claimed;
  CollectorOf(player).points.Edit() += entry->collectorPoints;
  return ok;
}

// A set stands at level 1 with nothing claimed, so its first step is claimed as level 2.
schema::TClaimCarSetLevelResponseCode ClaimCarSetLevel(Player& player,
                                                       const schema::TClaimCarSetLevelRequest& request,
                                                       schema::TClaimCarSetLevelResponse& reply) {
  using enum schema::TClaimCarSetLevelResponseCode;
  reply.carSetId = *request.carSetId;
  auto set =
      FindRecord(player.prefabs.upgradesCollection, &schema::UpgradesCollectionItem::id, request.carSetId);
  if (!set) return no_car_set;
  // A set without an entry reads as level 1, so claimed also tells how many steps lie ahead: at 1
  // the next step is levels[0].
  int32_t claimed = std::max(CollectionsOf(player).upgradesCollectionProgress[*set->id], 1);
  if (request.setLevel <= claimed) return level_already_claimed;
  // Levels are claimed one at a time. A set with three steps is claimed as levels 2, 3 and 4; once
  // 4 is claimed, 4 > 3 and nothing further is accepted.
  if (request.setLevel != claimed + 1 || claimed > std::ssize(*set->levels)) return level_out_of_order;

  auto step = FindRecord(player.prefabs.upgradesCollectionLevels, &schema::UpgradesCollectionLevel::id,
                         set->levels[size_t(claimed - 1)]);
  // These points are the sum of model levels, not collector points. With models at levels 4 and 6
  // owned and a third missing, the set has 10. A model counts once, however many of its cars the
  // player has.
  int32_t points = 0;
  for (schema::CarModel model : set->cars)
    if (FindRecord(player.Server().cars, &schema::TPlayerCar::carModel, model))  // a skin is enough
      points += UpgradesOf(player, model).level;
  if (points < step->points) return not_enough_points;
  CollectionsOf(player).upgradesCollectionProgress.Edit()[set->id] = request.setLevel;
  CollectorOf(player).points.Edit() += step->collectorPoints;
  return ok;
}

// Only the client counts achievements, so its count has to be believed.
schema::TClaimAchievementStageResponseCode ClaimAchievementStage(
    Player& player, const schema::TClaimAchievementStageRequest& request,
    schema::TClaimAchievementStageResponse& reply) {
  using enum schema::TClaimAchievementStageResponseCode;
  reply.achievementId = *request.achievementId;
  reply.stageIndex = *request.stageIndex;
  auto achievement = FindRecord(player.prefabs.achievementsCollection, &schema::AchievementsTableItem::id,
                                request.achievementId);
  if (!achievement) return no_achievement;
  Rows<schema::AchievementStage> stages;
  for (const std::string& id : achievement->stages)
    stages.push_back(FindRecord(player.prefabs.achievementStages, &schema::AchievementStage::stageId, id));
  // stageIndex is a place in this order, from the smallest count to the largest, and not in the
  // order of the table. Stages with equal counts keep their table order.
  std::ranges::stable_sort(stages, {}, [](const auto& stage) { return *stage->count; });

  auto& state =
      RowFor(CollectionsOf(player).achievementStates, &schema::AchievementStateItem::id, *achievement->id);
  // Stage 0 is a real stage, so a claimed stage 0 must be told from no claim at all. Unset gives 0
  // as the next stage, while a stored 0 gives 1.
  int32_t next = state.lastClaimedStage.IsSet() ? state.lastClaimedStage + 1 : 0;
  if (request.stageIndex < next) return stage_already_claimed;
  auto stage = At(stages, next);
  // A count that is too low, a skipped stage and a stage past the last one all get the same code.
  if (request.stageIndex != next || !stage || request.count < stage->count) return stage_out_of_order;
  state.lastClaimedStage = next;
  state.count = *request.count;
  CollectorOf(player).points.Edit() += stage->collectorPoints;
  Grant(player, stage->dropItemsIds);
  return ok;
}

schema::TClaimCollectorLevelResponseCode ClaimCollectorLevel(
    Player& player, const schema::TClaimCollectorLevelRequest& request) {
  using enum schema::TClaimCollectorLevelResponseCode;
  schema::TCollectorData& collector = CollectorOf(player);
  if (request.newLevel <= collector.level) return level_already_claimed;
  // Levels can't be skipped: a player at level 3 with points enough for 6 has to claim 4 first, so
  // no level's rewards are missed.
  if (request.newLevel != collector.level + 1) return level_out_of_order;
  auto level = FindRecord(player.prefabs.collectorLevels, &schema::CollectorLevel::level, request.newLevel);
  if (!level) return fail;
  // The points are compared and not taken away, so they go on counting towards the next level.
  if (collector.points < level->points) return not_enough_points;
  ChangeTickets(player, 0);  // The level may raise their limit, which must not count for the time before.
  collector.level = *level->level;
  Grant(player, level->rewards);
  return ok;
}

// Every player begins at level 1, which therefore has no reward.
schema::TClaimCollectorLevelAdRewardResponseCode ClaimCollectorLevelAdReward(Player& player) {
  using enum schema::TClaimCollectorLevelAdRewardResponseCode;
  schema::TCollectorData& collector = CollectorOf(player);
  // The floor of 1 keeps a new player from claiming for level 1. The mark moves straight to the
  // present level, so going from 2 to 4 between two claims gives one box and not two.
  if (collector.level <= std::max(*collector.lastLevelAdRewardReceived, 1))
    return level_reward_already_claimed;
  collector.lastLevelAdRewardReceived = *collector.level;
  Grant(player, {player.prefabs.adsRewardsSettings->levelUpRewardLootboxId});
  CountForTasks(player, schema::TDailyTaskType::watch_ad);
  return ok;
}

void GetCollectorLeaderboard(Player& player, schema::TCollectorLeaderboardResponse& reply) {
  // Both lists have rows with the same fields, so one generic helper fills either. Rows keep the
  // order in which the standings come.
  auto fill = [](auto& list, const std::vector<Leaderboards::Standing>& standings) {
    for (const Leaderboards::Standing& row : standings)
      AddRow(list, {.name = row.name,
                    .profileId = ToBytes(row.account),
                    .level = row.collectorLevel,
                    .collectorPoints = row.collectorPoints});
  };
  fill(reply.globalLeaderboard, player.call.leaderboards.OfCollectors(collectorsListed));
  fill(reply.friendsLeaderboard, player.call.leaderboards.OfCollectorFriends(player.id));
}

// Trades a full set of cards for the collection's rewards. A collection of type Grand pays at most
// once; other types can be completed again with another set of cards.
schema::TCompleteCollectionResponseCode CompleteCollection(
    Player& player, const schema::TCompleteCollectionRequest& request) {
  using enum schema::TCompleteCollectionResponseCode;
  auto collection = FindRecord(player.prefabs.collections, &schema::Collection::id, request.collectionId);
  if (!collection) throw Refusal("No such collection");
  int32_t timesBefore = player.Server().completeCollections.Edit()[collection->id]++;
  if (timesBefore > 0 && collection->type == schema::TCollectionType::Grand) return already_completed;
  // The card ids serve as the price, so every card listed has to be held.
  if (!Charge(player, collection->cardIds)) return not_enough;
  for (const std::string& card : collection->cardIds) {
    // A card that has been given away must not wait to be claimed any longer.
    player.Server().notClaimedCards.Edit().erase(card);
    player.TakeOnce(card);  // the list of all cards still shows it as one that the player has had
  }
  Grant(player, collection->rewards);
  return ok;
}

[[maybe_unused]] const bool collectionCalls[] = {
    Answer<TRpcMethod::collections_claim_car_model, ClaimCarModel>(),
    Answer<TRpcMethod::collections_claim_car_skin, ClaimCarSkin>(),
    Answer<TRpcMethod::collections_claim_car_set_level, ClaimCarSetLevel>(),
    Answer<TRpcMethod::collections_claim_achievement_stage, ClaimAchievementStage>(),
    Answer<TRpcMethod::collections_claim_collector_level, ClaimCollectorLevel>(),
    Answer<TRpcMethod::collections_claim_collector_level_ad_reward, ClaimCollectorLevelAdReward>(),
    Answer<TRpcMethod::collections_leaderboard, GetCollectorLeaderboard>(),
    Answer<TRpcMethod::complete_collection, CompleteCollection>(),
};

}  // namespace
}  // namespace zr
