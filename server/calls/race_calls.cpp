/*
 * Gathers what race requests need: the counts for tasks, taken from RaceFacts, and the current
 * car, taken from the profile. WithTasks and WithCurrentCar call these functions while a request
 * is being prepared, so the values are those of that moment.
 */
#include "server/calls/race_calls.h"

#include "schema/types/campaign_calls.h"
#include "schema/types/tasks.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/upward/race_facts.h"

namespace zr::server {

std::shared_ptr<schema::TRaceTasksResult> GetTasksResult(std::string_view playerId) {
  // For an empty id the count is 0 and RaceFacts isn't asked.
  auto count = [&](RaceStatsType type) -> int64_t {
    return playerId.empty() ? 0 : Upward<RaceFacts>::Get().GetCountByAllCars(std::string(playerId), type);
  };
  // Triple nitros and nitro flashes count towards one task: 2 of the first and 3 of the second
  // give 5.
  return std::make_shared<schema::TRaceTasksResult>(schema::TRaceTasksResult{
      .spendTimeInAir = count(RaceStatsType::JumpDuration),
      .performPerfectDrifts = count(RaceStatsType::DriftPerfect),
      .performTakedowns = count(RaceStatsType::DestroyCar),
      .flashOrTripleNitroUsage = count(RaceStatsType::TripleNitro) + count(RaceStatsType::NitroFlash),
      .driveDistance = count(RaceStatsType::DriveDistance),
  });
}

std::shared_ptr<schema::TRaceTasksResult> GetOwnTasksResult() {
  return GetTasksResult(Upward<RaceFacts>::Get().PlayerId());
}

// Gives None when there is no profile yet or the current fleet has no current car.
schema::CarBaseId CurrentCarBaseId() {
  Ref<Profile> profile = Profile::Instance();
  Profile::CarPtr car = profile ? profile->Fleets().CurrentFleet().CurrentCar() : nullptr;
  return car ? car->BaseId() : schema::CarBaseId::None;
}

ServerCall<schema::TStartCampaignRaceResponse> CampaignStartRace(const std::string& raceId,
                                                                 schema::CarBaseId car, bool limitedReplays) {
  using Version = schema::TStartCampaignRaceRequestMethodVersion;
  // limitedReplays isn't sent as a field of its own; it shows only in the choice of ver2 over
  // ver1.
  return ServerMethod<TRpcMethod::campaign_start_race, PlayerWaits>()(
      {.raceId = raceId, .carBaseId = car, .methodVersion = limitedReplays ? Version::ver2 : Version::ver1});
}

void AnnounceChapterReward(schema::TClaimChapterRewardRequest& request) {
  LogInfo("Sending claim chapter reward: chapter id = {0}, rewardIndex = {1}", *request.chapterId,
          *request.rewardIndex);
}

}  // namespace zr::server
