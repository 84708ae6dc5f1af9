/*
 * Starts league races online or offline, books their results, and answers for standings, the daily
 * bar, lost trophies and the trophy road. A start either hands out a search ticket or opens a race
 * in the ledger. EndOfflineRace then closes the race, mails its reward, moves the trophies and
 * fills the bar. Results of online races join the same path through BookOnlineLeagueRace. The
 * trophy change that one race notes in the league details is what a later restore gives back.
 */
#include "foundation/text/text.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/seasons.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/boxes.h"
#include "gameserver/goods/garage.h"
#include "gameserver/online/matchmaking.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/leagues.h"
#include "schema/types/analytics.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/progress_calls.h"
#include "schema/types/sync.h"
#include "schema/types/tutorial.h"
#include "server/facade/server_method.h"

// Leagues: races for trophies, the daily bar that they fill, and the trophy road.

namespace zr {
namespace {

using schema::TCashType;
using schema::TRpcMethod;

constexpr int standingsListed = 50;  // unless the client asks for fewer
constexpr int leagueRacers = 8;
constexpr int firstLeagueSlot = 1;

int64_t TrophiesOf(const Player& player) { return Held(player, TCashType::LeagueTrophies); }

void GetLeagueStatus(Player& player, const schema::TLeagueStatusRequest& request,
                     schema::TLeagueStatusResponse& reply) {
  BookOnlineResults(player.call);  // the result screens ask for the status, and then for the reward
  const schema::League& league = LeagueOf(player);
  Leaderboards::Place place = player.call.leaderboards.PlaceInLeague(league.id, TrophiesOf(player));
  auto season = FindRunningSeason(player);
  reply = {.leagueId = league.id,
           .seasonName = season ? *season->seasonId : "",
           .endsAtSeconds = SeasonEnd(player),
           .activeCompetitions = {schema::TLeagueCompetitionType::RaceCup},
           .trophies = TrophiesOf(player),
           .position = place.place,
           .leaguePlayersCount = place.players};
  // An unset count means 50; a set one is brought into 0 to 50, so -3 gives an empty list and 200
  // gives 50 rows at most.
  int rows =
      std::clamp(request.standingsPlayersCount.IsSet() ? *request.standingsPlayersCount : standingsListed, 0,
                 standingsListed);
  for (const Leaderboards::Standing& row : player.call.leaderboards.OfLeague(league.id, rows))
    AddRow(reply.standings, {.name = row.name,
                             .profileId = ToBytes(row.account),
                             .trophies = row.trophies,
                             .leagueId = league.id});
}

void GetTrack(Player& player, schema::TTrackResponse& reply) {
  reply.id = LeagueTrackOf(player, firstLeagueSlot);
}

// Where no race server is to be had, the race is an offline one. Its result is the game's word, so that is no choice.
schema::TStartLeagueResult StartLeagueRace(Player& player, const schema::TStartLeagueRaceRequest& request,
                                           schema::TStartLeagueRaceResponse& reply) {
  using enum schema::TStartLeagueResult;
  bool isTutorial = request.priority == schema::TStartLeaguePriority::offline_tutorial;
  if (isTutorial && player.Server().tutorialProfile->offlineRacesCompleted)
    return offline_tutorial_not_available;
  if (request.priority == schema::TStartLeaguePriority::online) {
    // Without a ticket nothing is written to the reply, and control falls through to the offline
    // start below although the client asked for an online race.
    if (auto ticket = StartSearch(player, {player.id}, request.raceMap, request.gameServerVersion)) {
      // No race is opened in the ledger here. BookOnlineLeagueRace opens and closes an online race
      // in one go when its result is booked.
      reply = {.raceType = schema::TStartLeagueRaceType::online,
               .ticketId = *ticket,
               .estimatedWaitTime = SearchSeconds(player.call)};
      return success;
    }
  }
  if (!isTutorial && !EndSearchForOfflineRace(player)) return offline_not_available;
  reply.raceType = schema::TStartLeagueRaceType::offline;
  reply.raceId = Format("league_{0}_{1}", player.timestamp, player.random.Bits());
  RaceKind kind = isTutorial ? RaceKind::TutorialLeague : RaceKind::League;
  // The map arrives as text that holds a slot number; text that is no number stands for slot 1. A
  // slot without a track throws here, before OpenRace replaces the player's league race.
  const std::string track = LeagueTrackOf(player, ParseInt(request.raceMap).value_or(firstLeagueSlot));
  return OpenRace(player, kind, reply.raceId, track, schema::CarBaseId::None, 0) ? success : error;
}

// By the first row for the place whose limit the player's trophies don't exceed. A member of the winning team counts
// as placed in the better half.
int64_t TrophiesFor(const Player& player, const schema::TOfflineLeagueEndRaceRequest& result) {
  // A winner in place 7 counts as 4th, one in place 2 stays 2nd, and a loser keeps the place
  // reported.
  int32_t place =
      result.winnerTeam ? std::min(*result.positionInTeam, leagueRacers / 2) : *result.positionInTeam;
  // The rows of one place have to stand in rising order of their limits. With limits 100 and 500,
  // a player with 250 trophies passes over the first row and takes the second.
  for (const auto& row : player.prefabs.leagueTrophyRewardSoloSettings)
    if (row->positionInRace == place && TrophiesOf(player) <= row->trophyUpperLimit) return row->trophyReward;
  return 0;
}

void ChangeTrophies(Player& player, int64_t change) {
  // A loss stops at zero: with 12 trophies, -30 becomes -12. The cut amount is also what is noted
  // below, so a restore gives back no more than was taken.
  change = std::max(change, -TrophiesOf(player));
  if (change >= 0)
    Grant(player, {Amount(TCashType::LeagueTrophies, change)});
  else if (!Charge(player, {Amount(TCashType::LeagueTrophies, -change)}))
    throw std::logic_error("The trophies can't be taken");
  player.Server().league.Edit().lastTrophyChange = change;
  player.Server().league.Edit().lastRaceTimestamp = player.timestamp;
}

void FillDailyBar(Player& player, bool isWon, bool isMvp) {
  const schema::TLeagueDailyRewardSettings& settings = *player.prefabs.leagueDailyReward;
  schema::TLeagueDailyReward& bar = player.Server().leagueDailyReward.Edit();
  if (bar.rewarded || bar.canClaim) return;
  // A renewed bar has start time 0, so its first race lands here and opens the period at the
  // beginning of the current day, not at the moment of the race.
  if (player.timestamp - bar.startTime >= settings.refreshPeriodMinutes * 60)
    bar.startTime = TimestampOfDay(player.today);
  bar.lastIncrement =
      (isWon ? *settings.winPoints : *settings.defeatPoints) + (isMvp ? *settings.mvpPoints : 0);
  // The increment is kept uncut while the points stop at the goal: at 90 of 100 points, a race
  // worth 20 leaves 100 points and an increment of 20.
  bar.points = std::min(bar.points + bar.lastIncrement, *settings.requiredPoints);
  bar.canClaim = bar.points >= settings.requiredPoints;
}

// The booster adds to a certain number of league races a day.
int32_t TakeBoosterPrize(Player& player) {
  auto booster = FindActiveBooster(player, schema::BoosterType::Vaziruru);
  if (!booster) return 0;
  schema::IntValueWithTimestamp& left =
      player.Server().boosters.Edit()[schema::BoosterType::Vaziruru]->leftLeagueRacesPerDay.Edit();
  // The count is refilled by the first race of a new day. With a limit of 3, three races of that
  // day pay and the fourth gives 0.
  if (DayOf(left.timestamp) != player.today) left.value = booster->leagueRacesPerDayLimit;
  left.timestamp = player.timestamp;
  if (left.value < 1) return 0;
  left.value = left.value - 1;
  return booster->vaziruruForLeague;
}

// The box goes into a slot when the mail is read. With no slot free it goes into the auxiliary one now, where the
// player may open it before reading the mail.
void MailRaceReward(Player& player, const schema::TOfflineLeagueEndRaceRequest& result) {
  auto pool = FindRecord(player.prefabs.leagueRewardGroups, &schema::TLeagueRewardGroup::id,
                         LeagueOf(player).endRaceRewardGroup);
  std::string box = DrawWeightedItem(pool->rewardPool, player.random);
  if (result.mvp && player.catalogue.FindItem("mvp" + box)) box = "mvp" + box;

  Letter letter{schema::MailType::OnlineRaceReward,
                result.winnerTeam ? player.rules.leagueWinRewards : player.rules.leagueDefeatRewards};
  letter.content = std::to_string(*result.positionInTeam);  // for a player who has lost the race's server
  if (int32_t gears = TakeBoosterPrize(player)) letter.items.push_back(Amount(TCashType::Gear, gears));
  if (HasFreeBoxSlot(player))
    letter.items.insert(letter.items.begin(), box);
  else
    letter.alreadyGiven = Grant(player, {box}).Received();
  SendMail(player, letter);
}

void EndOfflineRace(Player& player, const schema::TOfflineLeagueEndRaceRequest& result) {
  if (result.positionInTeam < 1 || result.positionInTeam > leagueRacers) throw Refusal("No such place");
  // Accounts of older servers have it where the other races are.
  if (player.ledger.openRace->id == result.raceId)
    player.ledger.leagueRace = std::exchange(player.ledger.openRace, {});
  // Asked before CloseRace, which clears the record that tells the two kinds apart. An id that
  // fits neither kind goes on as League and is refused there.
  bool isTutorial = IsRaceOpen(player, RaceKind::TutorialLeague, result.raceId);
  CloseRace(player, isTutorial ? RaceKind::TutorialLeague : RaceKind::League, result.raceId,
            *result.tasksResult);
  if (isTutorial) {
    schema::TTutorialProfile& tutorial = player.Server().tutorialProfile.Edit();
    tutorial.offlineRacesCompleted =
        ++tutorial.offlineRacesCounter.Edit() >= player.prefabs.settingsGameplay->offlineRaceMaxCount;
  }
  // The box is drawn and the trophy table is read before the trophies change, so both go by the
  // standing with which the player finished the race.
  MailRaceReward(player, result);
  ChangeTrophies(player, TrophiesFor(player, result));
  CountLeagueRace(player, result.winnerTeam, result.mvp);
}

// The period that counts as collected is the bar's own. If that is over, the next bar begins at once.
schema::TPickUpLeagueDailyRewardResult PickUpDailyReward(
    Player& player, const schema::TPickUpLeagueDailyRewardRequest& request) {
  using enum schema::TPickUpLeagueDailyRewardResult;
  const schema::TLeagueDailyReward& bar = *player.Server().leagueDailyReward;
  if (!bar.canClaim) return no_reward_to_pick_up;
  // Marked as collected before the renewal, since RenewLeagueDailyReward leaves a claimable bar
  // alone. The old start time is carried over so that the renewal can tell whether the period has
  // passed.
  player.Server().leagueDailyReward = schema::TLeagueDailyReward{
      .points = 0, .startTime = *bar.startTime, .rewarded = true, .canClaim = false};
  RenewLeagueDailyReward(player);
  Grant(player, {LeagueOf(player).dailyReward}, request.carForUVP);
  return success;
}

// Despite its name, `withVaziruru` means paying in Gear.
schema::TRestoreLostTrophiesResult RestoreLostTrophies(Player& player,
                                                       const schema::TRestoreLostTrophiesRequest& request) {
  using enum schema::TRestoreLostTrophiesResult;
  const schema::TAdsRewardsSettings& settings = *player.prefabs.adsRewardsSettings;
  schema::TProfileLeagueDetails& details = player.Server().league.Edit();
  if (details.lastTrophyChange >= 0) return not_defeated;
  if (player.timestamp - details.lastRaceTimestamp > settings.trophyInsuranceTimeout) return expired;
  if (!UseAdAttempt(player, AdLimit::TrophyInsurance, !request.withVaziruru)) return attempts_exhausted;
  if (request.withVaziruru && !Charge(player, {Amount(TCashType::Gear, settings.trophyInsuranceCostSoft)}))
    return not_enough_funds;
  // The loss is zeroed as it is read: -25 grants 25 and leaves 0, so a second request is answered
  // with not_defeated.
  Grant(player, {Amount(TCashType::LeagueTrophies, -std::exchange(details.lastTrophyChange.Edit(), 0))});
  return ok;
}

// The road goes by the most trophies that the player has ever had, as the client shows it.
schema::TGetTrophyRoadRewardResult GetTrophyRoadReward(Player& player,
                                                       const schema::TGetTrophyRoadRewardRequest& request,
                                                       schema::TGetTrophyRoadRewardResponse& reply) {
  using enum schema::TGetTrophyRoadRewardResult;
  auto milestone = FindRecord(player.prefabs.trophyRoad, &schema::TTrophyRoadMilestone::trophy,
                              request.trophyRoadMilestone);
  if (!milestone) return wrong_milestone;
  if (player.Server().league->maxStageTrophies < milestone->trophy) return not_enough_trophies;
  // Has to come after the trophy check: TakeOnce notes the milestone as taken, and a request made
  // too early would use it up.
  if (!player.TakeOnce(Format("get_{0}_milestone", milestone->trophy))) return already_received;
  reply.rewards = Grant(player, milestone->awardItemIds, request.carForUVP).Received();
  return success;
}

[[maybe_unused]] const bool leagueCalls[] = {
    Answer<TRpcMethod::league_status, GetLeagueStatus>(),
    Answer<TRpcMethod::get_track, GetTrack>(),
    Answer<TRpcMethod::start_league_race, StartLeagueRace>(),
    AnswerReport<TRpcMethod::offline_end_race, EndOfflineRace>(),
    Answer<TRpcMethod::pick_up_league_daily_reward, PickUpDailyReward>(),
    Answer<TRpcMethod::restore_lost_trophies, RestoreLostTrophies>(),
    Answer<TRpcMethod::get_trophy_road_reward, GetTrophyRoadReward>(),
};

}  // namespace

std::string LeagueTrackOf(const Player& player, int slotNumber) {
  static constexpr int comparedVersionParts = 2;
  auto tracks = FindRecords(player.prefabs.tracks, &schema::Track::slot, slotNumber);
  std::erase_if(tracks, [](const std::shared_ptr<schema::Track>& track) {
    return CompareVersion(track->minVersion, server::raceServerVersion, comparedVersionParts) > 0;
  });
  auto slot = FindRecord(player.prefabs.leagueSlotSettings, &schema::TLeagueSlotSettings::slot, slotNumber);
  if (tracks.empty() || !slot) throw Refusal("The league has no track");
  // The turn counts whole periods since the offset. With a period of 3600, an offset of 0 and a
  // clock of 7300 it is 2, which picks the third of three tracks; the next turn starts over with
  // the first. Without a period the first track stays.
  int32_t turn =
      slot->rotationPeriod > 0 ? (player.timestamp - slot->rotationOffset) / slot->rotationPeriod : 0;
  return tracks[size_t(turn) % tracks.size()]->id;
}

// The player may have left this race and opened another one since, which stays open.
void BookOnlineLeagueRace(Player& player, const schema::TOfflineLeagueEndRaceRequest& result) {
  auto otherRace = player.ledger.leagueRace;
  // The race is opened just so that EndOfflineRace finds it. No track is noted, since a race
  // closed at once would fall below a track's shortest time and be refused.
  if (OpenRace(player, RaceKind::League, result.raceId, {}, schema::CarBaseId::None, 0))
    EndOfflineRace(player, result);
  player.ledger.leagueRace = otherRace;
}

// A profile whose league id matches no league counts as being in the first one, so the list must
// hold at least one league.
const schema::League& LeagueOf(const Player& player) {
  auto league = FindRecord(player.prefabs.leagues, &schema::League::id, player.Server().league->leagueId);
  return league ? *league : *player.prefabs.leagues->at(0);
}

// Sends the box of the league that the player is in at the call, so it has to run before a new
// season moves him elsewhere. A player without a booked league race has no timestamp and gets
// nothing.
void MailLeagueSeasonReward(Player& player) {
  const schema::League& league = LeagueOf(player);
  if (player.Server().league->lastRaceTimestamp > 0)
    SendMail(
        player,
        {.type = schema::MailType::EndSeasonReward, .items = {league.endSeasonBox}, .content = league.id});
}

// The client shows a bar without points as collected while its period runs, so the period starts with the first
// points. A full bar waits for its claim.
void RenewLeagueDailyReward(Player& player) {
  const schema::TLeagueDailyReward& bar = *player.Server().leagueDailyReward;
  if (bar.canClaim ||
      player.timestamp - bar.startTime < player.prefabs.leagueDailyReward->refreshPeriodMinutes * 60)
    return;
  // Points short of the goal are dropped here with their period. FillDailyBar moves the start time
  // but does not clear old points, so it relies on this.
  player.Server().leagueDailyReward =
      schema::TLeagueDailyReward{.points = 0, .startTime = 0, .rewarded = false, .canClaim = false};
}

void CountLeagueRace(Player& player, bool isWon, bool isMvp) {
  FillDailyBar(player, isWon, isMvp);
  CountForTasks(player, schema::TDailyTaskType::play_league_race);
  if (isWon) CountForTasks(player, schema::TDailyTaskType::win_league_race);
}

}  // namespace zr
