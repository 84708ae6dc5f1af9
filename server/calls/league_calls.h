/*
 * Ties the requests about leagues, season and tasks to callable constants, whose template
 * arguments name the steps before and after the call. Daily task rewards are the exception: two
 * functions hide the request, since both use the same server method and differ only in its fields.
 * The ad progress calls log their response code.
 */
#pragma once

#include "server/facade/server_method.h"

// Leagues, the trophy road, the season and its pass, and tasks of every kind.

namespace zr::server {

// --- leagues ---
inline constexpr ServerMethod<TRpcMethod::league_status> LeagueStatus;
// Prepare overwrites the version, so a value set by the caller is lost. The track is therefore
// asked for with the same raceServerVersion that matchmaking sends.
struct WithTrackVersion {
  static void Prepare(auto& request) { request.version = std::string(raceServerVersion); }
};
inline constexpr ServerMethod<TRpcMethod::get_track, WithTrackVersion> GetTrack;
inline constexpr ServerMethod<TRpcMethod::pick_up_league_daily_reward, PlayerWaits, UseServerHalfOnSuccess>
    PickUpLeagueDailyReward;
inline constexpr ServerMethod<TRpcMethod::restore_lost_trophies, UseServerHalfIfOk> RestoreLostTrophies;
inline constexpr ServerMethod<TRpcMethod::get_trophy_road_reward, UseServerHalfIfSet> GetTrophyRoadReward;

// --- season ---
inline constexpr ServerMethod<TRpcMethod::get_season_status, UseServerHalfIfSet> GetSeasonStatus;
inline constexpr ServerMethod<TRpcMethod::claim_season_level_reward, PlayerWaits, UseServerHalfIfOk>
    ClaimSeasonPassLevelRewards;

// --- tasks of new players ---
inline constexpr ServerMethod<TRpcMethod::new_user_tasks_state> GetNewUserTasksState;
inline constexpr ServerMethod<TRpcMethod::nut_claim_task_reward, PlayerWaits, UseServerHalf>
    NewUserTasksClaimTaskReward;
inline constexpr ServerMethod<TRpcMethod::nut_claim_points_reward, PlayerWaits, UseServerHalf>
    NewUserTasksClaimPointsReward;
inline constexpr ServerMethod<TRpcMethod::nut_progress_special_ad,
                              LogCode<"ProgressNutAd, return response code: {0}">, UseServerHalfIfSet>
    ProgressNutAd;

// --- daily tasks: one by its id, or all at once ---
inline constexpr ServerMethod<TRpcMethod::get_daily_tasks_state, UseServerHalf> GetDailyTaskState;
// Passes one task's id with collectSet false; the function below sets collectSet and gives no id.
ServerCall<schema::TGetDailyTaskRewardResponse> CollectDailyTask(const std::string& id);
ServerCall<schema::TGetDailyTaskRewardResponse> CollectRewardByAllDailyTask();
inline constexpr ServerMethod<TRpcMethod::daily_tasks_progress_special_ad,
                              LogCode<"ProgressDailyTaskAd, return response code: {0}">, UseServerHalf>
    ProgressDailyTaskAd;

// --- trials ---
void RefuseTrialTask(const schema::TGetTrialTaskRewardResponse& reply);
// RefuseTrialTask throws ReplyRefused for a result other than 0, and it is listed ahead of
// UseServerHalf.
inline constexpr ServerMethod<TRpcMethod::trial_task_reward, PlayerWaits, Then<RefuseTrialTask>,
                              UseServerHalf>
    CollectTrialTask;
inline constexpr ServerMethod<TRpcMethod::trial_progress_special_ad,
                              LogCode<"ProgressTrialTaskAd, return response code: {0}">, UseServerHalf>
    ProgressTrialTaskAd;

}  // namespace zr::server
