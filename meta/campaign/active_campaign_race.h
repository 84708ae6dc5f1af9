#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "meta/campaign/campaign_progress.h"
#include "race/session/definitions/race_goal.h"

namespace zr::schema {
struct TCampaignAutoraceResponse;
struct TCampaignRacePrefab;
struct TCampaignRaceResultRequest;
struct TCampaignRaceResultResponse;
}  // namespace zr::schema

namespace zr {

class ActiveCampaignChapter;

struct ActiveCampaignRaceGoal {
  RaceGoal raceGoal;
  std::vector<std::string> rewards;
  bool isCompleted = false;  // in an earlier run, by the server's word

  bool IsCarMatch() const;  // the selected car meets the goal's condition
};

// One race of the campaign: its record, its goals and how far the player has come in it. A main race has three star
// goals, a hidden object and a tricks goal; an optional race has only its additional goal. The key goal, which wins the
// race, is the first star or the additional goal. The game only measures: the server decides what was reached.
class ActiveCampaignRace {
 public:
  using Goal = std::optional<ActiveCampaignRaceGoal>;
  // Its place in the chapter. An optional race follows a main race: "2.4.1" is the first one after "2.4".
  struct Numbers {
    int chapter = 0, main = 0, additional = 0;
  };

  ActiveCampaignRace(std::shared_ptr<schema::TCampaignRacePrefab> prefab,
                     std::weak_ptr<ActiveCampaignChapter> chapter, Numbers numbers);
  // A developer's race, outside any chapter and without progress.
  explicit ActiveCampaignRace(std::shared_ptr<schema::TCampaignRacePrefab> prefab);

  // The server's last answers, for the result screens.
  std::shared_ptr<schema::TCampaignRaceResultResponse> resultResponse;
  std::shared_ptr<schema::TCampaignAutoraceResponse> autoResultResponse;

  const schema::TCampaignRacePrefab& Prefab() const { return *_prefab; }
  const std::string& Id() const;
  const std::string& Scene() const;
  const std::vector<int32_t>& ScoreMask() const;
  std::shared_ptr<ActiveCampaignChapter> Chapter() const { return _chapter.lock(); }  // none after a rebuild
  bool IsMainRace() const;
  bool IsOpeningMainRace() const { return IsMainRace() && _numbers.main == 1; }
  int MainRaceNumber() const { return _numbers.main; }
  int AdditionalRaceNumber() const { return _numbers.additional; }
  std::string RaceSerialId() const;

  // --- goals; a race has none of the other kind's ---
  const Goal& OneStarGoal() const { return _oneStarGoal; }
  const Goal& TwoStarGoal() const { return _twoStarGoal; }
  const Goal& ThreeStarGoal() const { return _threeStarGoal; }
  const Goal& HiddenObjectGoal() const { return _hiddenObjectGoal; }
  const Goal& TricksGoal() const { return _tricksGoal; }
  const Goal& AdditionalRaceGoal() const { return _additionalRaceGoal; }
  const ActiveCampaignRaceGoal& GetKeyGoal() const {
    return IsMainRace() ? *_oneStarGoal : *_additionalRaceGoal;
  }

  // --- progress ---
  const CampaignRaceProgress& Progress() const { return _progress; }
  void UpdateProgress();
  bool AlreadyWon() const { return GetKeyGoal().isCompleted; }
  bool IsTricksGoalCompleted() const { return _progress.tricksGoalReached; }
  bool IsHiddenObjecGoalAlreadyCompleted() const { return _progress.hiddenGoalReached; }
  bool CanBeReplayed() const;  // today
  // When the day's tries come back; none while some are left, or when the race never has any.
  const std::optional<DateTime>& ReplaysPerDayRefreshTime() const { return _replaysPerDayRefreshTime; }
  std::vector<std::string> GetCurrentRewards() const;  // for winning it now

  // --- while it is being driven ---
  static bool IsGoalReached(const ActiveCampaignRaceGoal& goal);
  bool IsOneStarOrAdditionalGoalReached() const { return IsGoalReached(GetKeyGoal()); }
  schema::TCampaignRaceResultRequest GenerateResult() const;
  schema::TCampaignRaceResultRequest GenerateCheatWinResult() const;  // claims every goal's target

 private:
  void InitGoals();

  std::shared_ptr<schema::TCampaignRacePrefab> _prefab;
  std::weak_ptr<ActiveCampaignChapter> _chapter;
  Numbers _numbers;
  Goal _oneStarGoal, _twoStarGoal, _threeStarGoal, _hiddenObjectGoal, _tricksGoal, _additionalRaceGoal;
  CampaignRaceProgress _progress;
  std::optional<DateTime> _replaysPerDayRefreshTime;
};

using CampaignRacePtr = std::shared_ptr<ActiveCampaignRace>;

}  // namespace zr
