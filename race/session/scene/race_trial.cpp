/*
 * Holds a request for a trial race in the world state until the first scene picks it up. Request
 * resolves the name and switches the game to play without a network; StartIfRequested takes the
 * race out again, makes sure that the profile has a car and passes the event to RaceStarter. Races
 * lists names from the two sources that Request searches.
 */
#include "race/session/scene/race_trial.h"

#include <algorithm>

#include "foundation/settings/network_settings.h"
#include "platform/core/world_state.h"
#include "race/session/definitions/race_event_utils.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race_starter.h"
#include "schema/rows.h"
#include "schema/types/campaign.h"
#include "schema/types/prefabs.h"
#include "server/config/config_text.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

// When both race pointers are set, StartIfRequested takes the campaign race. Once isRunning is
// set, nothing here clears it.
struct TrialRequest {
  RaceEventPtr race;
  std::shared_ptr<schema::TCampaignRacePrefab> campaignRace;  // or this
  schema::CarBaseId car = schema::CarBaseId::None;
  bool isRunning = false;
};

// As the text has it now: no game server needs to have read it.
schema::Prefabs Configuration() {
  return ReadPrefabs("content", std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now()));
}

}  // namespace

std::vector<std::string> RaceTrial::Races() {
  std::vector<std::string> names;
  for (const RaceEventPtr& race : RaceListAsset::AllRaces().RaceList()) names.push_back(race->codeName);
  for (const auto& race : Configuration().campaignRacesPrefab) names.push_back(race->id);
  return names;
}

void RaceTrial::Request(const std::string& name, bool autopilot, schema::CarBaseId car) {
  TrialRequest& request = WorldState<TrialRequest>();
  const std::vector<RaceEventPtr>& races = RaceListAsset::AllRaces().RaceList();
  // The race list is searched first, so its race wins over a campaign race with the same name.
  if (const auto race = std::ranges::find(races, name, &RaceEvent::codeName); race != races.end())
    request.race = *race;
  else
    request.campaignRace =
        FindRow(Configuration().campaignRacesPrefab, &schema::TCampaignRacePrefab::id, name);
  // Tested before the lines below, so when this throws, the requested car, the autopilot and the
  // network setting are still as they were.
  if (!request.race && !request.campaignRace) throw std::invalid_argument("There is no race " + name);
  request.car = car;
  RaceStarter::SetAutopilot(autopilot);
  NetworkSettings::Instance().network = false;
}

bool RaceTrial::IsRunning() { return WorldState<TrialRequest>().isRunning; }

bool RaceTrial::StartIfRequested() {
  TrialRequest& request = WorldState<TrialRequest>();
  // The pointer is emptied as it is taken, so a request starts one race. With nothing requested
  // the method returns false before it touches the profile or the mode.
  const auto campaignRace = std::exchange(request.campaignRace, nullptr);
  const RaceEventPtr race = campaignRace ? RaceEventUtils::GenerateCampaignRaceEvent(*campaignRace)
                                         : std::exchange(request.race, nullptr);
  if (!race) return false;
  request.isRunning = true;
  Profile& profile = *Profile::Instance();
  // The car must be settled before the scene loads, because RaceStarter refuses an offline race
  // when PlayersCar finds none.
  if (request.car != schema::CarBaseId::None)
    profile.DebugSetCar(request.car, 1, 1);
  else if (!profile.Fleets().CurrentFleet().CurrentCar())
    profile.DebugSetCar(Profile::defaultCarBaseId, 1, 1);
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceStarter::StartLocalRace(race);
  return true;
}

}  // namespace zr
