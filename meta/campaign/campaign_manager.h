#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "meta/campaign/active_campaign_tier.h"
#include "meta/campaign/campaign_unlocks.h"
#include "race/upward/modes/campaign_races.h"
#include "server/upward/campaign_state.h"

namespace zr {

// Owns the campaign: the server's progress record, the model of tiers, chapters and races that is built from it and the
// configuration, and the course of a campaign race from the request to start it to the report of its result.
//
// The model is empty until the first progress arrives and is built anew after every login. Who keeps a part of it over
// that holds an old object, which still works but no longer changes; look it up again by its id.
class CampaignManager : public SingletonDontdestroy<CampaignManager>,
                        public CampaignState,
                        public CampaignRaces {
 public:
  using ProgressPtr = std::shared_ptr<schema::TCampaignProgress>;

  // The result screens go back to the chapter when this is set, and to the garage otherwise.
  bool raceStartedFromCampaignScreen = false;

  // --- progress; a missing record is ignored ---
  static const schema::TCampaignProgress& CampaignProgress();  // an empty one before there is any
  void GetProgressFromServer() override;
  void SetProgress(ProgressPtr progress) override;
  // After a claim: these refresh only what they are given, which may be none, and what has replaced it since.
  void UpdateChapterProgress(ProgressPtr progress, const CampaignChapterPtr& chapter);
  void UpdateChapterAndTierProgress(ProgressPtr progress, const CampaignChapterPtr& chapter,
                                    const CampaignTierPtr& tier);
  void UpdateChapterAndRacesProgress(std::string_view chapterId, ProgressPtr progress);
  CampaignUnlocks& Unlocks() { return _unlocksProcessor; }
  // Of the recently unlocked tiers those with a chapter that can be played. A tier may open before its first chapter.
  CampaignUnlocks::Ids NewTiers() const;

  // --- the model; what isn't found is none, false or empty ---
  const std::vector<CampaignTierPtr>& Tiers() const { return _tiers; }
  CampaignTierPtr GetTierById(std::string_view id) const;
  CampaignChapterPtr GetChapterById(std::string_view id) const;
  CampaignRacePtr GetActiveRaceById(std::string_view id) const;
  CampaignRacePtr GetActiveRaceByName(std::string_view name) const;
  bool IsRaceAlreadyWon(std::string_view id) const;
  bool IsRaceWithNameAlreadyWon(std::string_view name) const;
  bool IsRaceWithNameComplete(std::string_view name) const;  // by which features wait for a race
  static bool RaceWasPlayedBefore(std::string_view id);      // the current race counts too
  static bool AnyRaceWasPlayedBefore();
  static bool RaceCanBeStarted(std::string_view raceId, const CampaignChapterPtr& chapter);
  std::string GetRaceSerialIdByName(std::string_view name) const;

  // --- races: campaign_races.cpp. A callback runs only when the server has agreed or answered. ---
  const CampaignRacePtr& CurrentRace() const { return _currentRace; }  // being played, or played last
  void ForgetCurrentRace();                                            // it was another account's
  void StartRace(const CampaignRacePtr& race, bool fromDeveloperMenu = false);
  void TryRestartRace(std::function<void()> onRestart);
  void EndCampaignRace(std::function<void()> onResult) override;
  // Without driving it.
  void CompleteCampaignAutoRace(const CampaignRacePtr& race, std::function<void()> onResult);
  bool IsKeyGoalReached() const override;  // in the running race
  std::optional<int> RecommendedRank() const override;

  // --- for developers; they do nothing in a player's game ---
  void RunCheatRace(std::shared_ptr<schema::TCampaignRacePrefab> record);  // without asking the server
  bool IsCheatRace() const { return _cheatRace; }
  static void CheatWin();  // the running race's report claims every goal

  void Init() override;

 private:
  void InitCampaign();
  void ProcessProgress();
  void SetCurrentRace(const CampaignRacePtr& race);
  void StartRaceScene();
  void OnRaceOver(ProgressPtr progress);
  void OnReportFailed(const std::exception& error);

  ProgressPtr _campaignProgress;
  std::vector<CampaignTierPtr> _tiers;
  CampaignUnlocks _unlocksProcessor;

  CampaignRacePtr _currentRace;
  CampaignChapterPtr _currentChapter;
  CampaignTierPtr _currentTier;
  std::function<void()> _onEndRaceResult;
  bool _cheatRace = false;  // stays set
  bool _cheatWin = false;
};

}  // namespace zr
