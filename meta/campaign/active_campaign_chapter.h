#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "meta/campaign/active_campaign_race.h"
#include "server/rules/car_limitation.h"

namespace zr::schema {
struct TCampaignChapter;
}

namespace zr {

class ActiveCampaignTier;

// One chapter of the campaign: its races, what the player has gathered in the main ones, and the rewards for that.
class ActiveCampaignChapter {
 public:
  // The maxima hold for every chapter, however many main races it has.
  static constexpr int numMainRaces = 7;
  static constexpr int maxStars = 3 * numMainRaces, maxHiddenObjects = numMainRaces, maxTricks = numMainRaces;

  struct StarReward {
    std::string reward;    // a reward item or a car's base id; empty when the configuration is faulty
    int stars = -1;        // needed beyond those of the reward before; -1 for all three when one is faulty
    float progress01 = 0;  // towards those
    bool isReceived = false;
    bool CanBeClaimed() const { return progress01 >= 1 && !isReceived; }
  };

  // None, with an error, when the configuration has no such chapter. `number` counts from 1 within the tier.
  static std::shared_ptr<ActiveCampaignChapter> Create(const std::string& chapterId, int number,
                                                       std::weak_ptr<ActiveCampaignTier> tier);

  const schema::TCampaignChapter& Prefab() const { return *_prefab; }
  const std::string& Id() const;
  int Number() const { return _chapterNumber; }
  std::shared_ptr<ActiveCampaignTier> Tier() const { return _tier.lock(); }  // none after a rebuild
  schema::CarClass Class() const { return CarLimitation().allowedCarClass; }
  const InternalCarLimitation& CarLimitation() const { return _carLimitations.front(); }
  const std::vector<InternalCarLimitation>& AllCarLimitations() const { return _carLimitations; }

  // --- races; those that aren't found are none ---
  const std::vector<CampaignRacePtr>& Races() const { return _races; }
  CampaignRacePtr GetRaceById(std::string_view id) const;
  CampaignRacePtr GetRaceByName(std::string_view name) const;
  CampaignRacePtr GetLastNotFinishedRace() const;  // that the player can start
  bool IsLastRaceCompleted() const { return !_races.empty() && _races.back()->AlreadyWon(); }

  // --- progress ---
  void UpdateProgress();  // counts the races as they stand; it doesn't refresh them
  const CampaignChapterProgress& Progress() const { return _progress; }
  bool IsUnlocked() const { return _progress.normalUnlocked; }
  int CurrentStars() const { return _currentStars; }
  int CurrentHiddenObjects() const { return _currentHiddenObjects; }
  int CurrentTricks() const { return _currentTricks; }
  bool AllHiddenObjectCollected() const { return _currentHiddenObjects >= maxHiddenObjects; }
  bool AllTricksCompleted() const { return _currentTricks >= maxTricks; }

  // --- rewards; those for completing, all hidden objects and all tricks stand in the record ---
  // By the index of their claim.
  const std::array<StarReward, 3>& StarRewards() const { return _starRewards; }
  bool CanClaimAllHiddenObjectsReward() const {
    return AllHiddenObjectCollected() && !_progress.allHiddenObjectRewardClaimed;
  }
  bool CanClaimAllTricksReward() const { return AllTricksCompleted() && !_progress.allTricksRewardClaimed; }
  bool CanClaimChapterCompletedReward() const {
    return IsLastRaceCompleted() && !_progress.chapterCompletedRewardClaimed;
  }

 private:
  void InitStarRewards();
  void InitRaces(const std::weak_ptr<ActiveCampaignChapter>& self);

  std::shared_ptr<schema::TCampaignChapter> _prefab;
  std::weak_ptr<ActiveCampaignTier> _tier;
  int _chapterNumber = -1;
  std::vector<InternalCarLimitation> _carLimitations;
  std::vector<CampaignRacePtr> _races;
  std::array<StarReward, 3> _starRewards;
  CampaignChapterProgress _progress;
  int _currentStars = 0, _currentHiddenObjects = 0, _currentTricks = 0;
};

using CampaignChapterPtr = std::shared_ptr<ActiveCampaignChapter>;

}  // namespace zr
