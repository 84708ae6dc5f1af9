/*
 * Holds a full race at the start line and lets a test set its rules, settings and scores by hand.
 * StandOnGrid prepares the race definition, starts it and pushes the clock far back; Drive then
 * lets the cars go, and Pass runs the time between checks. Settings changed through Tune are
 * shared by the whole program, so each change leaves a restore step that the destructor runs.
 */
#pragma once

#include <ranges>

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/net/u_network.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/session_test.h"

namespace zr {

// The real race scene with all its optional objects and eight cars that wait on the grid, so that a test decides
// everything that happens to them.
class RaceRulesTest : public SessionTest {
 protected:
  using Goal = schema::TRaceGoalType;
  using Stat = RaceStatsType;
  using Texts = std::vector<std::string>;

  // Plays a connected client for as long as it lives. Both flags end up false whatever they were
  // before, so these scopes must not be nested.
  struct AsClient {
    AsClient() { RaceRole::Current().isClient = RaceRole::Current().isConnected = true; }
    ~AsClient() { RaceRole::Current().isClient = RaceRole::Current().isConnected = false; }
  };

  ~RaceRulesTest() override {
    // Backwards, because a block can be tuned twice. With 5 changed to 7 and then to 9, the copies
    // are 5 and 7; undoing the newest first ends at 5.
    for (const auto& restore : _restoreSettings | std::views::reverse) restore();
  }

  void StandOnGrid(Goal goal, const std::function<void(RaceEvent&)>& change = {}) {
    RaceEvent& race = *Definition("race_cup_MP");
    race.goal.type = goal;
    race.goal.need = 1e9f;
    race.timeLimitInSeconds = 60;
    race.stuffing = {"gates", "goals", "checkpoints", "challenges", "tasks"};
    // Runs after the defaults above, so a test can override them, and before the start, which uses
    // the definition.
    if (change) change(race);
    Start("race_cup_MP");
    // Far before the start, which Drive moves to now by setting 0.
    Flow().RaceTimeMutator().SetTimeLeft(-1000);
    Frames(2);
  }
  static void Drive() { Flow().RaceTimeMutator().SetTimeLeft(0); }
  // Rounds to whole frames, so less than half a frame runs none.
  void Pass(double seconds) { Frames(RoundToInt(static_cast<float>(seconds / frameSeconds))); }

  // A block of the gameplay settings to change. It gets its shipped values back after the test.
  template <class Block>
  Block& Tune(const Block& shipped) {
    Block& block = const_cast<Block&>(shipped);
    // The copy is taken here, before the caller can change anything. The block itself is held by
    // reference and has to stay where it is until the test ends.
    _restoreSettings.push_back([&block, before = shipped] { block = before; });
    return block;
  }
  ScoreSettings& ScoreTuning() { return Tune(GameplaySettings::Score()); }
  RaceEventsSettings& EventTuning() { return Tune(GameplaySettings::RaceEvents()); }

  static Participant& Bot(int index) { return *Race::Instance()->GetOpponentByIndex(index); }
  static RaceEventsMediator& Bus() { return *RaceEventsMediator::Instance(); }
  static RaceScoreManager& Scores() { return *RaceScoreManager::Instance(); }
  static int Value(const Participant& racer, Stat stat) {
    return RaceStats::GetValueByAllCars(racer.id, stat);
  }
  static int Count(const Participant& racer, Stat stat) {
    return RaceStats::GetCountByAllCars(racer.id, stat);
  }
  static void SetScore(const Participant& racer, int score, Stat stat = Stat::Coin) {
    RaceStats::SetStatsForCar(racer, stat, score);
    // Brings the scores up to date at once, so the test need not run a frame first.
    Scores().UpdateScores();
  }

 private:
  std::vector<std::function<void()>> _restoreSettings;
};

}  // namespace zr
