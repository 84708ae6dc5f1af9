#pragma once

#include "schema/enumerations/common.h"
#include "server/facade/server_method.h"

// Races: their starts and results in campaign, challenges, events, championships and the offline league.

namespace zr::schema {
struct TRaceTasksResult;
}

namespace zr::server {

// What the participant has done for tasks, in all cars of the race that has just ended. Zeros for an empty id.
std::shared_ptr<schema::TRaceTasksResult> GetTasksResult(std::string_view playerId);
std::shared_ptr<schema::TRaceTasksResult> GetOwnTasksResult();
schema::CarBaseId CurrentCarBaseId();

struct WithTasks {
  static void Prepare(auto& request) {
    if (!request.tasksResult) request.tasksResult = GetOwnTasksResult();
  }
};
struct WithCurrentCar {
  static void Prepare(auto& request) { request.carId = CurrentCarBaseId(); }
};

// Gives back the tickets of a start whose answer the player hasn't waited for. See StartRequest.
inline constexpr ServerMethod<TRpcMethod::timeout_offline_start_race, UseServerHalf> WithdrawRaceStart;

// --- campaign ---
inline constexpr ServerMethod<TRpcMethod::get_campaign_progress> GetCampaignProgress;
// A race whose repetitions are limited is asked for in the new form.
ServerCall<schema::TStartCampaignRaceResponse> CampaignStartRace(const std::string& raceId,
                                                                 schema::CarBaseId car, bool limitedReplays);
inline constexpr ServerMethod<TRpcMethod::campaign_end_race, WithTasks,
                              LogCode<"CampaignEndRace, return response code: {0}">, UseServerHalfIfSet>
    CampaignEndRace;
inline constexpr ServerMethod<TRpcMethod::campaign_autorace, PlayerWaits,
                              LogCode<"CampaignEndAutoRace, return response code: {0}">, UseServerHalfIfSet>
    CampaignEndAutoRace;
void AnnounceChapterReward(schema::TClaimChapterRewardRequest& request);
inline constexpr ServerMethod<TRpcMethod::claim_campaign_chapter_reward, PlayerWaits,
                              Before<AnnounceChapterReward>, UseServerHalfIfSet>
    CampaignClaimChapterReward;
inline constexpr ServerMethod<TRpcMethod::claim_campaign_progress_reward, PlayerWaits, UseServerHalfIfSet>
    CampaignClaimChapterProgressReward;
inline constexpr ServerMethod<TRpcMethod::claim_race_ad_rewards,
                              LogCode<"ClaimRaceAdRewards, return response code: {0}">, UseServerHalfIfSet>
    ClaimRaceAdRewards;

// --- daily and weekly challenges: replies carry a part of the server half, which the caller gets whole and applies ---
template <RuleText method>
struct AnnounceRace {
  static void Prepare(auto& request) {
    LogInfo("====> Trying to send {0}: id = {1}, car = {2}", method.text, *request.eventId, *request.carId);
  }
};
inline constexpr ServerMethod<TRpcMethod::daily_challenge_state> GetDailyChallengeState;
inline constexpr ServerMethod<TRpcMethod::daily_challenge_start_race, PlayerWaits,
                              AnnounceRace<"daily_challenge_start_race">, CompletePartialHalf>
    DailyChallengeStartRace;
inline constexpr ServerMethod<TRpcMethod::daily_challenge_start_tutorial_race, PlayerWaits,
                              AnnounceRace<"daily_challenge_start_tutorial_race">, CompletePartialHalf>
    DailyChallengeStartTutorialRace;
inline constexpr ServerMethod<TRpcMethod::daily_challenge_end_race, WithTasks, CompletePartialHalf>
    DailyChallengeEndRace;
inline constexpr ServerMethod<TRpcMethod::daily_challenge_autorace, PlayerWaits,
                              LogCode<"DailyChallengeEndAutoRace, return response code: {0}">,
                              UseServerHalfIfSet>
    DailyChallengeEndAutoRace;
inline constexpr ServerMethod<TRpcMethod::weekly_challenge_state> GetWeeklyChallengeState;
struct LogWeeklyStart {
  static void Handle(auto&) { LogInfo("NSM: weekly_challenge_start_race response came!"); }
};
inline constexpr ServerMethod<TRpcMethod::weekly_challenge_start_race, PlayerWaits,
                              AnnounceRace<"weekly_challenge_start_race">, LogWeeklyStart,
                              CompletePartialHalf>
    WeeklyChallengeStartRace;
inline constexpr ServerMethod<TRpcMethod::weekly_challenge_end_race, WithTasks, CompletePartialHalf>
    WeeklyChallengeEndRace;

// --- events and championships, driven with the current car ---
inline constexpr ServerMethod<TRpcMethod::get_events_state, UseServerHalfIfSet> GetEventsState;
inline constexpr ServerMethod<TRpcMethod::game_event_start_race, PlayerWaits, WithCurrentCar> StartEventRace;
inline constexpr ServerMethod<TRpcMethod::championship_event_start_race, PlayerWaits, WithCurrentCar>
    StartChampionshipRace;
inline constexpr ServerMethod<TRpcMethod::game_event_end_race, WithTasks> EventRaceEnd;
inline constexpr ServerMethod<TRpcMethod::championship_event_end_race, WithTasks> ChampionshipRaceEnd;
inline constexpr ServerMethod<TRpcMethod::game_event_mark_viewed> MarkEventViewed;

// --- tutorial, offline league ---
inline constexpr ServerMethod<TRpcMethod::end_tutorial_race> EndTutorialRace;
inline constexpr ServerMethod<TRpcMethod::tutorial_blocks_skipped> TutorialBlocksToSkipSendAcknowledge;
inline constexpr ServerMethod<TRpcMethod::offline_end_race, WithTasks, WithServerVersion>
    OfflineLeagueRaceEnd;

}  // namespace zr::server
