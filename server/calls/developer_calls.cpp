/*
 * Sends the cheat that adds an item, given either as a finished item string or as an id with a
 * count, and writes the log lines for three campaign cheats.
 */
#include "server/calls/developer_calls.h"

#include "foundation/text/reward_strings.h"
#include "schema/types/cheats.h"
#include "schema/types/sync.h"

namespace zr::server {

ServerCall<schema::TProfileResponse> CheatAdd(const std::string& item, bool hasDoubleBonus) {
  static constexpr ServerMethod<TRpcMethod::cheat_add, UseServerHalf> add;
  return add({.itemId = item, .doublingOnFirstBuy = hasDoubleBonus});
}

// Joins id and count into one item string and passes it to the other overload, where
// hasDoubleBonus keeps its default of false.
ServerCall<schema::TProfileResponse> CheatAdd(const std::string& id, int count) {
  return CheatAdd(ComposeIdCountString(id, count));
}

void AnnounceAllRaces(schema::TCheatCompleteChapterRacesRequest& request) {
  LogInfo("Send cheat_complete_all_races for chapter {0}", *request.chapterId);
}

void AnnounceTier(schema::TCheatUnlockTierRequest& request) {
  LogInfo("Send cheat_unlock_tier {0}", *request.tierId);
}

void AnnounceCampaignRace(schema::TCheatUnlockCampaignRaceRequest& request) {
  LogInfo("Send cheat_unlock_campaign_race for chapter {0} and race {1}", *request.chapterId,
          *request.raceId);
}

}  // namespace zr::server
