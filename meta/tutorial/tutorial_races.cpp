// The races of the scripted tutorial.
#include "foundation/containers/lists.h"
#include "meta/leagues/league_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_input.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {
namespace {

// Races are matched by code name and not by pointer, so a separate copy of the same race still
// counts. Without a race or without a target the answer is false.
bool IsTargetRace(const RaceEventPtr& race) {
  const RaceEventPtr& target = RaceEndController::TargetRaceEvent();
  return race && target && race->codeName == target->codeName;
}

bool IsOfflineLeagueRace() { return LeagueManager::Instance() && LeagueManager::Instance()->IsOfflineRace(); }

}  // namespace

void TutorialProcessor::InitRaces() {
  // An empty code name gives a null pointer here, so the code that reads _introRace or
  // _firstLeagueRace has to reckon with null.
  auto share = [](const RaceEvent& race) {
    return race.codeName.empty() ? nullptr : std::make_shared<RaceEvent>(race);
  };
  _introRace = share(settings.introRace);
  _firstLeagueRace = share(settings.firstLeagueRace);
  // Emptied first, so that a second call doesn't list the races twice. They are copied in order
  // and without a test of the name, because GetOfflineTimeBalanceDesired uses a race's position
  // here as its index in settings.timeDifficulty.
  _offlineRaces.clear();
  for (const RaceEvent& race : settings.offlineRaces)
    _offlineRaces.push_back(std::make_shared<RaceEvent>(race));
}

std::vector<RaceEventPtr> TutorialProcessor::GetTutorialRaces() const {
  std::vector<RaceEventPtr> races{_introRace, _firstLeagueRace};
  races.insert(races.end(), _offlineRaces.begin(), _offlineRaces.end());
  // The intro race and the first league race may be null; callers get only races that exist.
  std::erase(races, nullptr);
  return races;
}

RaceEventPtr TutorialProcessor::GetOfflineRaceByCodeName(std::string_view codeName) const {
  auto found = std::ranges::find(_offlineRaces, codeName, &RaceEvent::codeName);
  if (found != _offlineRaces.end()) return *found;
  LogError("Cant find tutorial offline race");
  return _firstLeagueRace;
}

RaceEventPtr TutorialProcessor::GetOfflineRaceByIndex(int index) const {
  // A null entry is looked up under an empty name, so a miss here ends in the same log and
  // fallback as an unknown name.
  const auto entry = At(*RemotePrefabsManager::Prefabs().leagueOfflineInfo, index);
  return GetOfflineRaceByCodeName(entry ? *entry->raceId : std::string());
}

bool TutorialProcessor::Utils::IsDriftKeepStep() {
  Ref<CarController> car = PlayerContext::Car();
  return car && zr::IsDriftKeepStep(*car);
}

bool TutorialProcessor::IsIntroRace() const { return EnableTutorial() && IsTargetRace(_introRace); }

bool TutorialProcessor::IsFirstLeagueRace() const {
  return Upward<LeagueRaces>::Get().IsTutorial() && IsTargetRace(_firstLeagueRace);
}

float TutorialProcessor::GetOfflineTimeBalanceDesired() const {
  auto race = std::ranges::find_if(_offlineRaces, IsTargetRace);
  if (!IsOfflineLeagueRace() || race == _offlineRaces.end()) return 0;
  // The position among the offline races picks the difficulty: the third race has index 2 and
  // reads timeDifficulty[2].
  return At(settings.timeDifficulty, int(race - _offlineRaces.begin()));
}

// What the player's own gates have won is left out, so that the bots don't take it back.
float TutorialProcessor::GetOfflineTimeBalanceCurrent() {
  Ref<RaceScoreManager> scores = RaceScoreManager::Instance();
  if (!IsOfflineLeagueRace() || !scores) return 0;
  // Gate time is counted in hundredths of a second, hence the division by 100 below. With team
  // times of 42 and 40 and 150 hundredths of the player's own, the lead is 42 - 1.5 - 40 = 0.5
  // seconds.
  const int ownHundredths = RaceStats::GetValueByAllCars(PlayerContext::PlayerId(), RaceStatsType::GateTime);
  return scores->Team1Time() - float(ownHundredths) / 100 - scores->Team2Time();
}

std::optional<float> TutorialProcessor::MissingTimeBalance() const {
  if (!EnableTutorial() || !IsFirstLeagueRace()) return std::nullopt;
  return GetOfflineTimeBalanceDesired() - GetOfflineTimeBalanceCurrent();
}

}  // namespace zr
