#include "race/session/scene/race_trial.h"

#include <algorithm>

#include "foundation/settings/network_settings.h"
#include "platform/core/world_state.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race_starter.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

struct TrialRequest {
  RaceEventPtr race;
  bool isRunning = false;
};

}  // namespace

void RaceTrial::Request(const std::string& codeName, bool autopilot) {
  const std::vector<RaceEventPtr>& races = RaceListAsset::AllRaces().RaceList();
  const auto race = std::ranges::find(races, codeName, &RaceEvent::codeName);
  if (race == races.end()) throw std::invalid_argument("There is no race " + codeName);
  WorldState<TrialRequest>().race = *race;
  RaceStarter::SetAutopilot(autopilot);
  NetworkSettings::Instance().network = false;
}

bool RaceTrial::IsRunning() { return WorldState<TrialRequest>().isRunning; }

bool RaceTrial::StartIfRequested() {
  const RaceEventPtr race = std::exchange(WorldState<TrialRequest>().race, nullptr);
  if (!race) return false;
  WorldState<TrialRequest>().isRunning = true;
  Profile& profile = *Profile::Instance();
  if (!profile.Fleets().CurrentFleet().CurrentCar()) profile.DebugSetCar(Profile::defaultCarBaseId, 1, 1);
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceStarter::StartLocalRace(race);
  return true;
}

}  // namespace zr
