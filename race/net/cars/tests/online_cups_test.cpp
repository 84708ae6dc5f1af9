/*
 * Plays whole online races on a race server and its clients and checks that they agree on the end:
 * places, scores, drifts, gates and wrecks. The callback given as afterFrame gets the number of a
 * side and that side's notes, and the test reads the notes back with Report once the race has run
 * far enough. What a side must remember between frames stands in its End, which listens to race
 * events, or in the callback's own captures. Most checks run on for a while after the end, since
 * news and results may still change then.
 */
#include <gtest/gtest.h>

#include "race/car/processor/car_network_processor.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/gates/gate_score.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/online_race.h"

namespace zr {
namespace {

// NoteTheOutcome stops rewriting the results this long after the end, and the tests run on for as
// long before they compare them.
constexpr double resultScreenDelay = 2;  // seconds

// What one side sees of the end.
struct End : Living {
  End() {
    RaceEndController::onRaceFinish.Add(this, [this] { ++finishes; });
    RaceEndController::onResultKnown.Add(this, [this] { ++results; });
    RaceStats::onStatsChange.Add(this, [this](const std::string& id, RaceStatsType type, int) {
      // Counts the calls, not the amount they carry. Once the finish has been told, a drift comes
      // too late to count.
      if (id == PlayerContext::PlayerId() && type == RaceStatsType::DriftNice && finishes == 0) ++drifts;
    });
  }

  int finishes = 0, results = 0;
  int drifts = 0;  // of the player, before his race's end
  // When this side first saw all racers finished; empty until then.
  std::optional<double> time;
  bool hasStartedWell = false;
};

// Each side notes the result of every racer, as it stands when its result screen would open, and how often it was told
// that its player's race is over and that his result is known. A player starts perfectly, which only his own side sees.
void NoteTheOutcome(int peer, Json& notes) {
  // The two counters are noted before the early returns below, so they stay current after the
  // results have frozen.
  End& end = WorldState<End>();
  notes.Set("finishes", end.finishes);
  notes.Set("knownResults", end.results);
  if (peer != OnlineRace::server && RaceEndController::IsGameStarted() && PlayerContext::Car()) {
    constexpr auto start = RaceStatsType::StartPerfect;
    // The exchange gives the old value, so the stat is added on the first frame that gets here and
    // merely read on later ones.
    if (!std::exchange(end.hasStartedWell, true)) RaceStats::AddStatsForCar(PlayerContext::Player(), start);
    notes.Set("perfectStarts", RaceStats::GetCountByAllCars(PlayerContext::PlayerId(), start));
  }
  const auto& rows = TeamCompetitionManager::Instance()->Players();
  // all_of holds for an empty list, so without the first check a side that has no rows yet would
  // take the race for finished and start its delay.
  if (rows.empty() ||
      !std::ranges::all_of(rows, [](const auto& row) { return row->participant->isRaceEnded; }))
    return;
  // value_or keeps the first time. If all have finished at 100 s, the results are rewritten on
  // each frame up to 102 s and then stay as they are.
  end.time = end.time.value_or(Time::Now());
  if (Time::Now() > *end.time + resultScreenDelay) return;

  // Sorted by server id, so that the order of the rows on a side makes no difference to the text
  // that is compared.
  std::map<int, std::string> outcome;
  for (const auto& row : rows) {
    const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(*row->participant);
    outcome[row->serverId] = Format("place {0}, score {1}, winner {2}, best {3}", result.position,
                                    result.score, result.isWinner, result.isMvp);
  }
  Json results;
  for (const auto& [serverId, text] : outcome) results.Set(std::to_string(serverId), text);
  notes.Set("results", results);
}

void ExpectTheSameResultsOnAllSides(OnlineRace& race) {
  ASSERT_TRUE(race.RunToTheEnd(240));
  // The condition never holds, so the race runs on for the full delay and the expected answer is
  // false.
  EXPECT_FALSE(race.RunUntil([] { return false; }, resultScreenDelay));
  const Json decided = race.Report(OnlineRace::server);
  EXPECT_EQ(decided["errors"].Write(), "[]");
  // Without this count, sides that had all noted nothing would pass as equal.
  EXPECT_EQ(decided["notes"]["results"].Members().size(), 8u);
  for (const int client : {0, 1}) {
    const Json report = race.Report(client);
    EXPECT_EQ(report["notes"]["results"].Write(), decided["notes"]["results"].Write());
    EXPECT_EQ(report["notes"]["finishes"].AsInteger(), 1);  // achievements and analytics count by it
    EXPECT_GE(report["notes"]["perfectStarts"].AsInteger(), 1);
    EXPECT_EQ(report["errors"].Write(), "[]");
  }
}

class OnlineCup : public testing::TestWithParam<const char*> {};

TEST_P(OnlineCup, EndsWithTheSameResultsOnAllSides) {
  OnlineRace race({.link = {.delay = 0.05}, .race = GetParam(), .afterFrame = NoteTheOutcome});
  ExpectTheSameResultsOnAllSides(race);
}

// The race's name becomes the test's name, so it may hold only letters, digits and underscores,
// and no race may be listed twice.
INSTANTIATE_TEST_SUITE_P(League, OnlineCup,
                         testing::Values("race_cup_MP", "gate_cup_MP", "gate_time_cup_MP", "last_standing"),
                         [](const auto& cup) { return std::string(cup.param); });

// The race server wrecks the first player whenever it can, so that the end finds his car in pieces.
TEST(OnlineCupsEnd, BringsAWreckedPlayerBackWhereHeWas) {
  constexpr double firstWreck = 15;  // of race time
  // Used on the client's side: where the car last drove before the end, and whether it was a wreck
  // on the last frame before it.
  const auto afterFrame = [place = Vec3(), isWrecked = false](int peer, Json& notes) mutable {
    if (peer == 1 || !RaceEndController::IsGameStarted()) return;
    const Participant& racer = peer == OnlineRace::server
                                   ? *TeamCompetitionManager::Instance()->Players().at(0)->participant
                                   : PlayerContext::Player();
    const Ref<CarController> car = racer.currentCarController;
    const bool isDriving = car && !car->IsDestroy();
    if (peer == OnlineRace::server) {
      // After 15 s the car is wrecked again as soon as it drives, until the server counts its
      // racer as finished.
      if (isDriving && !racer.isRaceEnded && RaceEndController::RaceTime() > firstWreck) car->DestroyCar();
    } else if (!racer.isRaceEnded) {
      isWrecked = !isDriving;
      if (isDriving) place = car->Object().Position();
    } else if (isDriving && !notes.Has("wasWrecked")) {
      notes.Set("wasWrecked", isWrecked);
      notes.Set("metres", Distance(car->Object().Position(), place));
    }
  };
  OnlineRace race({.link = {.delay = 0.05}, .race = "gate_cup_MP", .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunToTheEnd(240));
  EXPECT_FALSE(race.RunUntil([] { return false; }, resultScreenDelay));
  const Json report = race.Report(0);
  // Had the car been whole at the end, the distance below would prove nothing about a comeback.
  EXPECT_TRUE(report["notes"]["wasWrecked"].AsBool());
  EXPECT_LT(report["notes"]["metres"].AsNumber(), 100);
  EXPECT_EQ(report["errors"].Write(), "[]");
}

// The race server holds the car on the line, and the client's drives on. Its player hears of the drift before the end.
TEST(OnlineCupsEnd, PaysADriftAndAJumpOnTheLineOnce) {
  const auto afterFrame = [](int peer, Json& notes) {
    notes.Set("driftsToldInTime", WorldState<End>().drifts);
    if (!RaceEndController::IsGameStarted()) return;
    Participant& racer = peer == OnlineRace::server
                             ? *TeamCompetitionManager::Instance()->Players().at(0)->participant
                             : PlayerContext::Player();
    const Ref<CarController> car = racer.currentCarController;
    if (car && !racer.isRaceEnded) {
      constexpr float fastEnough = 4, firstStage = 0.7f;  // seconds of the race and of a drift
      if (peer != OnlineRace::server) {
        // With no autopilot, this swipe is what brings about the drift that the server waits for
        // below.
        car->ClientInput().onSwipeDown = RaceEndController::RaceTime() > fastEnough;
      } else if (car->NetworkProcessor().Drift_BonusTime() > firstStage) {
        // The race ends here with the drift still running and half a second of a jump on the
        // account, so the end itself has to settle both. 0.5 s must come out as 50 hundredths.
        racer.StartJump();
        racer.AddJumpTime(0.5f);
        RaceEndController::Instance()->CarEndRace(racer, true);
      }
    }
    // Noted after the end too, so that a second payment would show as 2 drifts or 100 hundredths.
    notes.Set("drifts", RaceStats::GetCountByAllCars(racer.id, RaceStatsType::DriftNice));
    notes.Set("hundredthsInTheAir", RaceStats::GetCountByAllCars(racer.id, RaceStatsType::JumpDuration));
    notes.Set("hasEnded", racer.isRaceEnded);
  };
  OnlineRace race({.link = {.delay = 0.05}, .clients = 1, .hasAutopilot = false, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(5));
  // Five more seconds, in which a late message could pay a second time.
  EXPECT_FALSE(race.RunUntil([] { return false; }, 5));
  for (const int peer : {OnlineRace::server, 0}) {
    const Json notes = race.Report(peer)["notes"];
    EXPECT_TRUE(notes["hasEnded"].AsBool());
    EXPECT_EQ(notes["drifts"].AsInteger(), 1) << peer;
    EXPECT_EQ(notes["hundredthsInTheAir"].AsInteger(), 50) << peer;
  }
  EXPECT_EQ(race.Report(0)["notes"]["driftsToldInTime"].AsInteger(), 1);
}

TEST(OnlineCupsEnd, IsTheSameForWhoeverComesAfterIt) {
  const OnlineRace::Setup setup{
      .link = {.delay = 0.05}, .lateClients = 1, .race = "gate_cup_MP", .afterFrame = NoteTheOutcome};
  OnlineRace race(setup);
  ASSERT_TRUE(race.RunToTheEnd(240));
  race.Join(setup, 1);
  ASSERT_TRUE(race.RunToTheEnd(30));
  EXPECT_FALSE(race.RunUntil([] { return false; }, resultScreenDelay));
  // The latecomer's delay starts when it first sees all racers finished, so it still notes results
  // although the server's froze long before.
  EXPECT_EQ(race.Report(1)["notes"]["results"].Write(),
            race.Report(OnlineRace::server)["notes"]["results"].Write());
  EXPECT_TRUE(race.RunUntil([&] { return race.Report(1)["notes"]["knownResults"].AsInteger() == 1; }, 3));
}

// Each gate pays less to the next car, so a player who comes late has to hear of all who were there before him.
TEST(OnlineGates, PayAPlayerWhoComesLateWhatTheyPayTheOthers) {
  const OnlineRace::Setup setup{
      .link = {.delay = 0.05}, .lateClients = 1, .race = "gate_cup_MP", .afterFrame = [](int, Json& notes) {
        Json counts = Json::Object();
        // Gates that nobody has taken are left out, so more than one member means that at least
        // two gates already pay less.
        for (const GateScore* gate : GateScore::ActiveGates())
          if (gate->CollectedCount() > 0) counts.Set(std::to_string(gate->GetId()), gate->CollectedCount());
        notes.Set("taken", counts);
      }};
  OnlineRace race(setup);
  ASSERT_TRUE(race.RunTo(15));
  EXPECT_GT(race.Report(OnlineRace::server)["notes"]["taken"].Members().size(), 1u);
  race.Join(setup, 1);
  const auto taken = [&race](int peer) { return race.Report(peer)["notes"]["taken"].Write(); };
  // The cars race on and the counts may grow meanwhile, so this waits for a moment at which both
  // sides agree.
  EXPECT_TRUE(race.RunUntil([&] { return taken(1) == taken(OnlineRace::server); }, 10));
}

// Each side runs the traps and creatures by itself, and only the race server's hurt.
TEST(OnlineRouteWithTraps, EndsWithTheSameResultsOnAllSides) {
  // A hit that changes a racer's place, score or win on one side alone would make the compared
  // texts differ.
  OnlineRace race({.link = {.delay = 0.05},
                   .race = "traps",
                   .track = "Tokyo_Neon",
                   .racePrefix = "Tokyo_Neon_",
                   .moreStuffing = {"creatures"},
                   .afterFrame = NoteTheOutcome});
  ExpectTheSameResultsOnAllSides(race);
}

}  // namespace
}  // namespace zr
