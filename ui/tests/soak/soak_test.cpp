#include <malloc.h>

#include <cstdlib>
#include <set>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/modes/mode_race.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "schema/types/prefabs.h"
#include "server/calls/developer_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "testing/event_calendar.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/results/examples/example_races.h"
#include "ui/tutorial/lessons/tests/lesson_player.h"

namespace zr {
namespace {

// One long sitting against a real game server. The autopilot drives race after race, the player taps through the
// results and rewards back to the garage, and after each round of modes a new day begins. It runs on request:
//
//   SOAK_RACES=300 build/ui_tests --gtest_filter='Soak.*'
//
// With --gtest_brief=1 the test keeps its whole log in memory, which then counts as growth.
class Soak : public LessonPlayer {
 protected:
  static constexpr int racesPerRound = 10;

  // Every mode has its turn in each round. The other turns go through the race list, which has all routes and goals.
  void StartRace(int number) {
    const int round = number / racesPerRound;
    switch (number % racesPerRound) {
      case 0: StartNewDay(); return StartCampaignRace();
      case 1: return StartDailyChallenge();
      case 2: return StartWeeklyChallenge();
      case 3: return StartChampionship();
      case 4: return StartLeagueRace(2 * round);
      case 5: return StartLeagueRace(2 * round + 1);
      default: return StartListedRace();
    }
  }

  // A race whose goal the autopilot doesn't reach in time is ended on the way home.
  void Drive() {
    constexpr double longestRace = 100;  // seconds
    ASSERT_TRUE(FramesUntil([] {
      return Race::Instance() && !LoadingSceneManager::IsLoading() && RaceEndController::IsGameStarted();
    })) << "No race starts from "
        << ScreenExtentions::GetName(Stack().Top());
    std::ignore = FramesUntil([] { return PlayerContext::Player().isRaceEnded; }, longestRace);
    if (_hasNoMode) log.Take("not supported by HUD");  // it takes such a race for a league's
  }

  void GoHome() {
    if (std::exchange(_hasNoMode, false)) CommonScreensManager::Instance()->GotoGarage();
    ASSERT_TRUE(PlayUntil(
        [] {
          return !Race::Instance() && !LoadingSceneManager::IsLoading() &&
                 !NetworkServiceManager::IsAwaitingServer() && ScreensByName::IsTop("GarageScreen");
        },
        [] { ScreenController::BackScreen(); }));
    Pass(1);
  }

  // The log watcher keeps every line, so a new one takes over.
  double MegabytesInUse() {
    for (std::string& error : log.TakeAll()) errors.insert(std::move(error));
    std::destroy_at(&log);
    std::construct_at(&log);
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / (1 << 20);
  }

  std::set<std::string> errors;  // told at the end, so that one of them doesn't end a long run

 private:
  void Await(Routine routine) {
    const Routine running = CoroutineStarter::StartCoroutine(std::move(routine));
    ASSERT_TRUE(FramesUntil([&] { return !running.IsRunning(); }));
  }

  // A car that the player lacks comes as a gift, which has to be unpacked.
  void TakeCar(Routine choice) {
    Await(std::move(choice));
    GoHome();
  }

  // It renews the tickets and the attempts at the challenges.
  void StartNewDay() {
    _calendar.MoveTo(++_day);
    NetworkServiceManager::Instance()->Sync();
    GoHome();
    server::CheatAdd("Ticket#100");
    Await(ExampleRaces::UntilServerAnswered());
  }

  void StartCampaignRace() {
    CampaignRacePtr next;
    for (const CampaignTierPtr& tier : CampaignManager::Instance()->Tiers())
      for (const CampaignChapterPtr& chapter : tier->Chapters())
        for (const CampaignRacePtr& race : chapter->Races())
          if (CampaignManager::RaceCanBeStarted(race->Id(), chapter) && race->IsMainRace()) next = race;
    ASSERT_TRUE(next);
    TakeCar(ExampleRaces::DriveCarOfClass(next->Chapter()->Class()));
    CampaignManager::Instance()->StartRace(next);
  }

  void StartDailyChallenge() {
    const DailyRacePtr race = DailyChallengeManager::Instance()->CurrentClassRaces()->Races().front();
    TakeCar(ExampleRaces::DriveCarOfClass(race->Class()));
    DailyChallengeManager::Instance()->StartRace(race);
  }

  void StartWeeklyChallenge() {
    TakeCar(ExampleRaces::DriveCarOfTier(WeeklyChallengeManager::Instance()->ActiveTier()));
    WeeklyChallengeManager::Instance()->StartRace();
  }

  void StartChampionship() {
    const GameEventPtr event = GameEventsManager::Instance()->GetChampionshipEvent();
    TakeCar(ExampleRaces::DriveCarOfClass(event->ClassLimitation()));
    GameEventsManager::Instance()->TryToStartRace(event);
  }

  // The first slot offers the one track, whatever the rotation says.
  static void StartLeagueRace(size_t turn) {
    auto& tracks = const_cast<schema::Prefabs&>(RemotePrefabsManager::Prefabs()).tracks.Edit();
    const auto inFirstSlot = [](const auto& track) { return *track->slot == 1; };
    const auto wanted = tracks[turn % tracks.size()];
    (*std::ranges::find_if(tracks, inFirstSlot))->slot = *wanted->slot;  // no slot may be left empty
    for (const auto& track : tracks)
      if (inFirstSlot(track)) track->slot = 2;
    wanted->slot = 1;
    LeagueManager::Instance()->GetLeagueSlotManager().SelectSlot(1);
    LeagueScreenV4::GoToMatch(false);
  }

  // From the list's end, where the cities take turns, so that the first round has seen most of them.
  void StartListedRace() {
    const auto& races = RaceListAsset::AllRaces().RaceList();
    RaceStarter::StartLocalRace(races[races.size() - 1 - _listedRaces++ % races.size()]);
    _hasNoMode = true;
  }

  int _day = 0;
  EventCalendar _calendar{_day};
  size_t _listedRaces = 0;
  bool _hasNoMode = false;  // so no result screen leads out of the race
};

TEST_F(Soak, MemoryAfterTheLastRaceIsThatAfterTheSixtieth) {
  constexpr int settled =
      60;  // by then the player has met nearly all tracks and icons, whose pictures stay loaded
  constexpr double allowedGrowth = 1.05;
  const char* wanted = std::getenv("SOAK_RACES");
  if (!wanted) GTEST_SKIP() << "SOAK_RACES is not set";
  const int races = std::atoi(wanted);
  ASSERT_GT(races, settled);
  ASSERT_EQ(races % racesPerRound, 0)
      << "Modes leave different screens loaded, so only whole rounds compare.";
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  Profile::Client().wasRated = true;
  RaceStarter::SetAutopilot(true);

  std::vector<double> used;
  used.reserve(races);
  for (int number = 0; number < races; ++number) {
    ASSERT_NO_FATAL_FAILURE(StartRace(number));
    ASSERT_NO_FATAL_FAILURE(Drive());
    const std::string name = RaceEndController::TargetRaceEvent()->codeName;
    ASSERT_NO_FATAL_FAILURE(GoHome());
    used.push_back(MegabytesInUse());
    std::printf("Race %d: %.2f MB after %s\n", number + 1, used.back(), name.c_str());
    std::fflush(stdout);
  }
  for (const std::string& error : errors) ADD_FAILURE() << "Error in the log: " << error;
  EXPECT_LE(used.back(), used[settled - 1] * allowedGrowth);
}

}  // namespace
}  // namespace zr
