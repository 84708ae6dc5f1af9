/*
 * Ties the cheat requests to callable constants, built in the same way as the calls for players.
 * Differences lie in the steps: some use the reply's server half, two pass the new state of the
 * tasks on, and the campaign cheats log their request before it goes out.
 */
#pragma once

#include "server/facade/server_method.h"

#include "server/upward/new_user_tasks_state.h"

// For developers' tools: changes to the player's account that no player may make.

namespace zr::server {

ServerCall<schema::TProfileResponse> CheatAdd(const std::string& item, bool hasDoubleBonus = false);
// The type of the second argument picks the overload: CheatAdd(id, 1) asks for a count of 1, while
// CheatAdd(item, true) asks for the doubling.
ServerCall<schema::TProfileResponse> CheatAdd(const std::string& id, int count);
inline constexpr ServerMethod<TRpcMethod::cheat_hc_offer_skip_days, UseServerHalf> CheatHcOfferSkipDay;
inline constexpr ServerMethod<TRpcMethod::cheat_update_daily_deals, UseServerHalf> CheatUpdateDailyDeals;

// Handle is a template because two different cheats share it. It compiles only for replies that
// have a newUserTasksState field.
struct TellNewUserTasks {
  static void Handle(auto& reply) {
    Upward<NewUserTasksState>::Get().SetStateFromServer(reply.newUserTasksState);
  }
};
inline constexpr ServerMethod<TRpcMethod::cheat_nut_complete_task, TellNewUserTasks> CheatNUTCompleteTask;
inline constexpr ServerMethod<TRpcMethod::cheat_nut_next_day, TellNewUserTasks> CheatNUTNextDay;

inline constexpr ServerMethod<TRpcMethod::cheat_force_update_shop_skins> CheatForceUpdateShopSkins;
inline constexpr ServerMethod<TRpcMethod::test_add_lootbox> TestAddLootbox;
inline constexpr ServerMethod<TRpcMethod::ge_cheat_complete_daily_task, UseServerHalf>
    GEInvestmentDailyTaskCompleteCheat;

void AnnounceAllRaces(schema::TCheatCompleteChapterRacesRequest& request);
inline constexpr ServerMethod<TRpcMethod::cheat_complete_chapter_races, Before<AnnounceAllRaces>>
    Campaign_CheatCompleteAllRaces;
void AnnounceTier(schema::TCheatUnlockTierRequest& request);
inline constexpr ServerMethod<TRpcMethod::cheat_unlock_tier, Before<AnnounceTier>> Cheat_UnlockCampaignTier;
void AnnounceCampaignRace(schema::TCheatUnlockCampaignRaceRequest& request);
inline constexpr ServerMethod<TRpcMethod::cheat_unlock_campaign_race, Before<AnnounceCampaignRace>>
    Cheat_UnlockCampaignRace;

// As with the players' challenge calls, the caller gets the server half whole and has to apply it.
inline constexpr ServerMethod<TRpcMethod::cheat_daily_challenge_start_race, CompletePartialHalf>
    DailyChallengeStartCheatRace;
inline constexpr ServerMethod<TRpcMethod::cheat_daily_challenge_end_race, CompletePartialHalf>
    DailyChallengeEndCheatRace;
inline constexpr ServerMethod<TRpcMethod::cheat_weekly_challenge_start_race, CompletePartialHalf>
    WeeklyChallengeStartCheatRace;
inline constexpr ServerMethod<TRpcMethod::cheat_weekly_challenge_end_race, CompletePartialHalf>
    WeeklyChallengeEndCheatRace;

}  // namespace zr::server
