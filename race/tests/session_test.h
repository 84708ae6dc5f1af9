#pragma once

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/core/format.h"
#include "race/car/controller/car_controller.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/scene/race_trial.h"
#include "race/session/standings/race_leader_board.h"
#include "testing/world_test.h"

namespace zr {

// Races of the race list in the real race scene, without a game server. The autopilot drives the player's car.
class SessionTest : public WorldTest {
 protected:
  static constexpr std::string_view track = "NY_Sprint";  // half a minute long; the races are moved there

  // By the end of its code name, like "race_cup". It has no ambient traffic; a test may change it before it starts.
  static RaceEventPtr Definition(std::string_view name) {
    const RaceEventPtr race =
        RaceListAsset::AllRaces().GetRaceByCodeName(Format("NY_Bridge_multi_end_to_City_start_{0}", name));
    if (race && std::exchange(race->trackLocation.trackCodeName, track) != track)
      race->withoutStatists = true;
    return race;
  }

  // Starts the game with this race, or leaves what is running for it.
  void Load(const RaceEventPtr& race) {
    if (std::exchange(_isGameStarted, true)) return RaceStarter::StartLocalRace(race);
    RaceTrial::Request(race->codeName, true);
    world.LoadScene("Init");
  }

  // Runs until the cars stand on the grid.
  void Start(std::string_view name) { Start(Definition(name)); }
  void Start(const RaceEventPtr& race) {
    const Ref<Race> before = Race::Instance();
    Load(race);
    AwaitGrid(before);
  }
  // As the first race of a test also one of the campaign, by its id.
  void StartTrial(const std::string& race) {
    RaceTrial::Request(race, true);
    world.LoadScene("Init");
    AwaitGrid({});
  }

  void AwaitGrid(const Ref<Race>& before) {
    ASSERT_TRUE(FramesUntil([&] { return !before && Race::IsOn() && !LoadingSceneManager::IsLoading(); }));
    // The loading screen holds the race frozen for a moment.
    ASSERT_TRUE(FramesUntil([this] {
      return std::ranges::none_of(world.FindAll<Canvas>(),
                                  [](const auto& canvas) { return canvas->Name() == "LoadingScreen"; });
    }));
  }

  void RunUntil(float raceTime) {
    ASSERT_TRUE(FramesUntil([&] { return RaceEndController::RaceTime() >= raceTime; }, raceTime + 10));
  }
  void RunToResult() {
    ASSERT_TRUE(FramesUntil([] { return !RaceEndController::IsRaceActive(); }, 180));
  }
  [[nodiscard]] bool ReachesGarage() {
    return FramesUntil([this] { return world.ActiveScene().Name().starts_with("Garage_new"); }, 10);
  }

  static Participant& Player() { return PlayerContext::Player(); }
  static RaceEndController& Flow() { return *RaceEndController::Instance(); }
  static RaceLeaderBoard& Board() { return *RaceLeaderBoard::Current(); }
  static const std::vector<ParticipantPtr>& Opponents() { return Race::Instance()->Opponents(); }

 private:
  bool _isGameStarted = false;
};

}  // namespace zr
