#include "gameserver/calls/new_day.h"

#include "gameserver/calls/events/events.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/seasons.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/goods/boxes.h"
#include "schema/types/analytics.h"
#include "schema/types/tutorial.h"

namespace zr {
namespace {

// Clients tell an empty list from an absent one, and expect the former.
void CompleteServerHalf(Player& player) {
  schema::ServerProfile& half = player.Server();
  auto present = [](auto&... fields) { (fields.Edit(), ...); };
  present(half.fund.Edit().values, half.upgradeClassParts, half.upgradeModelParts, half.collectionCards,
          half.achievementRewardReceived, half.completeCollections, half.cars, half.modelUpgrades,
          half.subscriptions, half.boosters, half.notClaimedCards, half.tutorialProfile, half.adsRewards,
          half.geState, half.geCash, half.dailyRewardSubscriptions, half.classMaterials, half.tierBlueprints,
          half.tools, half.seasonProgressList, half.materialBoxOpenInfo, half.tutorialBlockIdsToSkip,
          half.dailyLogin, half.lootboxInventory.Edit().instantBoxes, half.analyticsInfo);
  schema::TCollectionProgress& collections = half.collectionProgress.Edit();
  present(collections.claimedCarSkins, collections.achievementStates, collections.collectorData,
          collections.upgradesCollectionProgress, collections.claimedCars);
  AddMissingBoxSlots(player);
  if (half.league->leagueId.empty()) half.league.Edit().leagueId = player.prefabs.leagues->at(0)->id;
  if (half.iconId.empty() && !player.prefabs.icons.empty())
    half.iconId = DrawOne(*player.prefabs.icons, player.random)->id;
}

}  // namespace

void StartNewDay(Player& player) {
  // A clock that slips back over midnight begins no day. One that was put back further, after --days-ahead, does.
  if (player.ledger.day == player.today || player.ledger.day == player.today + 1) return;
  player.ledger.day = player.today;
  CompleteServerHalf(player);
  ClearOldMail(player);

  RenewSeason(player);  // first, because the daily tasks belong to it
  RenewDailyTasks(player);
  RenewNewUserTasks(player);
  CountForTasks(player, schema::TDailyTaskType::log_in);

  RenewLeagueDailyReward(player);
  RenewDailyChallenge(player);
  RenewWeeklyChallenge(player);
  RenewGameEvents(player);

  RenewGlobalEvents(player);
  RenewSeasonalEvent(player);

  RenewAds(player);
  RenewOffers(player);
  RenewSkinShop(player);
  AnnounceShopBoxes(player);
}

}  // namespace zr
