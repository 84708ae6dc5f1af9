#pragma once

#include "platform/content/resources.h"
#include "platform/core/format.h"
#include "race/car/ai/car_ai_settings.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/competition.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {

// The least of a race that cars need around them: an offline race that began a second ago, with a clock that the test
// sets, and without opponents, countdown or finish. Needs a world.
class BareRace {
 public:
  BareRace() {
    definition->trackLocation = {"NY_BIG", "bare"};
    RaceEndController::SetTargetEvent(definition);
    race.modeSettings = {{"bare"}};
    race.Object().Add<RaceLeaderBoard>();
    race.raceType = RaceType::VantorRuner;
    race.carAI = Resources::Load<CarAIAsset>("settings/ai/opponents");
    race.Init();
    spawner.Init();
    flow.Init();
    flow.SetEnabled(false);
    race.OverrideSettingsForCurrentRace(definition.get());
    SetRaceTime(1);
  }

  void SetRaceTime(float seconds) { flow.RaceTimeMutator().SetTimeLeft(seconds); }

  void SetGoal(schema::TRaceGoalType type, float need = 1) {
    definition->goal.type = type;
    definition->goal.need = need;
    RaceEndController::SetTargetEvent(definition);
  }

  // Bots drive only during a contest. The first one begins a second from now.
  void StartContests() {
    Copy(Resources::LoadTemplate<CompetitionNameTypeMatcher>("race/rules/competition_names"))->Init();
    const Ref<CompetitionManager> contests =
        Copy(Resources::LoadTemplate<CompetitionManager>("race/rules/competitions"));
    contests->Init();
    contests->Activate(0);
  }

  // The first human becomes the local player.
  Participant& AddDriver(bool isBot) {
    const ParticipantPtr& driver = drivers.emplace_back(std::make_shared<Participant>());
    driver->id = Format("driver {0}", drivers.size());
    driver->isBot = isBot;
    if (!isBot && std::ranges::count(drivers, PlayerContext::SharedPlayer()) == 0)
      PlayerContext::SetPlayer(driver);
    return *driver;
  }
  static void ForgetPlayer() { PlayerContext::SetPlayer(std::make_shared<Participant>()); }

  RaceEventPtr definition = std::make_shared<RaceEvent>();
  Race& race = SceneObject::Create("race").Add<Race>();
  RaceEndController& flow = SceneObject::Create("flow").Add<RaceEndController>();
  CarSpawnManager& spawner = SceneObject::Create("spawner").Add<CarSpawnManager>();
  std::vector<ParticipantPtr> drivers;
};

}  // namespace zr
