/*
 * Brings a player's saved state up to the current day. StartNewDay first pulls moments that lie in
 * the future back to now, then compares the day in the ledger with today and stops if no new one
 * has begun. Otherwise it records the day, makes the fields that clients expect present, and runs
 * the renewals of seasons, tasks, events, ads and shops, in an order that matters for some of
 * them. A new account gets the rest of its server half by this same path.
 */
#include "gameserver/calls/new_day.h"

#include "gameserver/calls/events/events.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/seasons.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/goods/boxes.h"
#include "gameserver/goods/garage.h"
#include "schema/types/analytics.h"
#include "schema/types/global_events.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/tutorial.h"

namespace zr {
namespace {

// Clients tell an empty list from an absent one, and expect the former.
void CompleteServerHalf(Player& player) {
  // Runs on every new day and not just the first, so a field that an older account lacks is filled
  // in as well. Values that exist are kept.
  schema::ServerProfile& half = player.Server();
  // Edit is called only for its side effect of making a field present; the contents stay as they
  // are.
  auto present = [](auto&... fields) { (fields.Edit(), ...); };
  present(half.fund.Edit().values, half.upgradeClassParts, half.upgradeModelParts, half.collectionCards,
          half.achievementRewardReceived, half.completeCollections, half.cars, half.modelUpgrades,
          half.subscriptions, half.boosters, half.notClaimedCards, half.tutorialProfile, half.adsRewards,
          half.geState, half.geCash, half.dailyRewardSubscriptions, half.classMaterials, half.tierBlueprints,
          half.tools, half.seasonProgressList, half.materialBoxOpenInfo, half.tutorialBlockIdsToSkip,
          half.dailyLogin, half.lootboxInventory.Edit().instantBoxes, half.analyticsInfo);
  // The parent record has to be present before its own lists can be.
  schema::TCollectionProgress& collections = half.collectionProgress.Edit();
  present(collections.claimedCarSkins, collections.achievementStates, collections.collectorData,
          collections.upgradesCollectionProgress, collections.claimedCars);
  // Comes after the inventory itself was made present above.
  AddMissingBoxSlots(player);
  // A player without a league starts in the first one of the configuration, which therefore must
  // list at least one.
  if (half.league->leagueId.empty()) half.league.Edit().leagueId = player.prefabs.leagues->at(0)->id;
  // The drawn icon is stored, so later days find it and do not draw again. With no icons
  // configured the id stays empty.
  if (half.iconId.empty() && !player.prefabs.icons.empty())
    half.iconId = DrawOne(*player.prefabs.icons, player.random)->id;
}

}  // namespace

// After the clock was put back, a saved moment could lie ahead, and whatever is counted from it
// would have to wait until the clock caught up. Each such moment is lowered to now: with now at
// 3000, a saved 5000 becomes 3000 and a saved 2000 stays.
void CorrectMoments(Player& player) {
  using namespace schema;
  ServerProfile& half = player.Server();
  const int32_t now = player.timestamp;
  // Takes a record and pointers to its time fields. An absent record is skipped, so that
  // correcting does not create it.
  auto correct = [now](auto& record, auto... moments) {
    auto cap = [now](Field<int32_t>& moment) {
      if (moment > now) moment = now;
    };
    if (record) (cap(record.Edit().*moments), ...);
  };
  correct(half.adsRewards, &TAdsRewards::lootboxBoostIntervalStart, &TAdsRewards::ticketsRestoreIntervalStart,
          &TAdsRewards::trophyInsuranceIntervalStart, &TAdsRewards::dailyTaskIntervalStart,
          &TAdsRewards::nutIntervalStart, &TAdsRewards::trialTaskIntervalStart,
          &TAdsRewards::materialBoxIntervalStart);
  correct(half.dailyItems, &TDailySection::updateTimestamp);
  correct(half.dailyLogin, &TDailyLogin::dailyRewardTime, &TDailyLogin::sessionLengthRewardTime);
  correct(half.dailyTickets, &TDailyTickets::lastPickedUp);
  correct(half.firstDayLoginInfo, &TFirstDayLoginInfo::startTimestamp,
          &TFirstDayLoginInfo::lastClaimTimestamp);
  correct(half.leagueDailyReward, &TLeagueDailyReward::startTime);
  correct(half.newUserTasksState, &TNewUserTasksState::startTimestamp);
  correct(half.halloweenInfo, &THalloweenInfo::modified, &THalloweenInfo::lastDailyRewardTimestampSec,
          &THalloweenInfo::lastAdvRewardTimestampSec);
  // From here on the moments are not fields of a single optional record, so they are capped one by
  // one.
  if (half.registered > now) half.registered = now;
  if (player.ledger.sessionStart > now) player.ledger.sessionStart = now;
  for (const auto& ad : player.ledger.ads)
    if (ad->lastClaimAt > now) ad->lastClaimAt = now;
  for (const auto& daily : half.dailyRewardSubscriptions)
    if (daily->lastRewardReceivedSec > now) daily->lastRewardReceivedSec = now;
  // Each event keeps its own moments, for bingo, roulettes and rewards. A roulette is judged by
  // the first entry of its list, and when that is ahead the whole list is replaced by the single
  // moment now.
  for (const auto& [event, state] : half.geState) {
    correct(state->bingo, &TPlayerBingoState::timestamp);
    for (const auto& [id, roulette] : state->roulette)
      if (At(*roulette->freeTriesTimestamp, 0) > now) roulette->freeTriesTimestamp = {now};
    // The id is already a key, so the assignment adds no entry to the map while the loop runs over
    // it.
    for (const auto& [id, moment] : state->rewardTimestamp)
      if (moment > now) state->rewardTimestamp.Edit()[id] = now;
  }
  // Boxes count in milliseconds, unlike the seconds above, and need a limit in the same unit.
  const int64_t milliseconds = ToUnixTimestampMilliseconds(player.now);
  for (const auto& box : half.lootboxInventory->slots)
    if (box->startTime > milliseconds) box->startTime = milliseconds;
}

// Does its daily part once per day, however often it is called, because the ledger remembers the
// day that was handled.
void StartNewDay(Player& player) {
  // Stands before the early return, so that a clock put back within the same day is dealt with
  // too.
  CorrectMoments(player);
  // A clock that slips back over midnight begins no day. One that was put back further, after --days-ahead, does.
  if (player.ledger.day == player.today || player.ledger.day == player.today + 1) return;
  // With today at 100, a stored 100 or 101 has already returned, while 99 or 105 gets here and
  // becomes 100.
  player.ledger.day = player.today;
  // The renewals below work on a half whose lists are all present.
  CompleteServerHalf(player);

  RenewSeason(player);  // first, because old letters' experience and the daily tasks belong to it
  ClearOldMail(player);
  RenewDailyTasks(player);
  RenewNewUserTasks(player);
  // Must follow RenewDailyTasks, so that today's login counts for the new tasks and not for those
  // being replaced.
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
  // CreateAccount switches this offer on. The first new day on which the best car is above Tier1
  // ends it, and nothing here turns it on again.
  if (BestTierOf(player) > schema::CarTier::Tier1)  // no beginner any more
    player.Server().materialBoxOpenInfo.Edit().newPlayerDropAvailable = false;
}

}  // namespace zr
