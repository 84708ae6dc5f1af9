/*
 * Brings a loaded scene's race to life according to the network role. StartLocalRace stores the
 * target event and loads the scene; StartRaceOfScene then checks that event through FindObstacle,
 * unless it runs on a pure client, which just shows the HUD. Offline, StartOffline goes on to fill
 * the player's fleet and spawn the car. The autopilot flag lives in the world state, so it can be
 * set before there is a race.
 */
#include "race/session/scene/race_starter.h"

#include "foundation/containers/lists.h"
#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward/screen_stack.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/car/ai/network_autopilot.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/upward/race_hud.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

struct Autopilot {
  bool isOn = false;
};

// A track with a start group must have the base point among that group's children; one elsewhere
// in the scene counts only when there is no group.
bool HasBasePoint(const Race::ModeSettings& track) {
  return std::ranges::any_of(
      track.startGroup ? track.startGroup->GetAllInChildren<CarSpawnPoint>(true) : CarSpawnPoint::Instances(),
      [](const Ref<CarSpawnPoint>& point) { return point->spawnType == CarSpawnPoint::Type::Base; });
}

// Why the selected race can't run in this scene; empty when it can.
std::string FindObstacle(Race& race) {
  // The checks build on each other: the track is looked up by the selected race's code, and the
  // base point is sought in the track found.
  const RaceEventPtr& selected = RaceEndController::TargetRaceEvent();
  if (!selected) return "no race is selected";
  const std::string& code = selected->trackLocation.trackCodeName;
  const Race::ModeSettings* track = race.GetModeSettings(code);
  if (!track) return Format("the scene has no track '{0}' for the race '{1}'", code, selected->codeName);
  if (!HasBasePoint(*track)) return Format("the track '{0}' has no base spawn point", code);
  if (!UNetwork::IsConnected() && !RaceStarter::PlayersCar()) return "the player has no car";
  return {};
}

}  // namespace

void RaceStarter::StartLocalRace(const std::shared_ptr<RaceEvent>& race) {
  RaceEndController::SetTargetEvent(race);
  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::Local,
                                 GetSceneNameEnum(race->trackLocation.sceneName));
}

void RaceStarter::SetAutopilot(bool isOn) { WorldState<Autopilot>().isOn = isOn; }

void RaceStarter::StartRaceOfScene(Race& race) {
  AutomaticPopups::OnRaceStarted();
  if (UNetwork::IsPureClient()) {
    // A client gets the autopilot as a component of the race object, whereas StartOffline sets a
    // flag on the participant.
    if (WorldState<Autopilot>().isOn) race.Object().Add<NetworkAutopilot>();
    return Upward<RaceHud>::Get().Show();
  }

  if (const std::string obstacle = FindObstacle(race); !obstacle.empty()) {
    LogError("The race can't start: {0}", obstacle);
    // The race server has no garage to return to, so there the error is only logged.
    if (!UNetwork::IsServer()) LoadingSceneManager::StartLoading(SceneName::Garage_new);
  } else if (UNetwork::IsServer()) {
    race.On();
  } else {
    StartOffline(race);
  }
}

Profile::CarPtr RaceStarter::PlayersCar() {
  const Ref<Profile> profile = Profile::Instance();
  if (!profile) return nullptr;
  const Profile::CarPtr current = profile->Fleets().CurrentFleet().CurrentCar();
  // Falls back to the first car of the profile when the current fleet has no current car.
  return current ? current : At(profile->CarList(), 0);
}

void RaceStarter::StartOffline(Race& race) {
  race.On();
  Participant& player = PlayerContext::Player();
  // The profile is read without a test because FindObstacle has already found a car offline, and
  // PlayersCar finds none without a profile.
  player.fleet->InitFromFleet(Profile::Instance()->Fleets().CurrentFleet());
  player.hasAutopilot = WorldState<Autopilot>().isOn;
  CarSpawnManager::ReSpawnCar(CarSpawnPoint::Type::Base, player, PlayersCar(), true);
  Upward<ScreenStack>::Get().UnloadAllScreens();
  Upward<RaceHud>::Get().Show();
  // Comes last, when the car has been spawned and the HUD is up.
  race.OnPlayerCarSelected();
}

}  // namespace zr
