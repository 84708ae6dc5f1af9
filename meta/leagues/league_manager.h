#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "foundation/text/reward_strings.h"
#include "meta/leagues/league_slot_manager.h"
#include "meta/leagues/offline_league_race_manager.h"
#include "race/upward/modes/league_races.h"
#include "schema/enumerations/common.h"
#include "schema/types/leagues.h"
#include "server/upward/league_state.h"

namespace zr::schema {
struct TLeagueStatusResponse;
struct TStartRaceSearchResponse;
}  // namespace zr::schema

namespace zr {

using LeaguePtr = std::shared_ptr<schema::League>;

// The player's standing when a league race was won at once. Filled only while the connection is simulated.
struct LeagueRaceEndData {
  std::string leagueIdBeforeRace;
  int trophiesBeforeRace = 0;
  int trophiesWon = 0;  // the game server tells them later
  // For the points result screen. Leagues pay their boxes by mail, and leave these empty.
  int boxPointsBeforeRace = 0, boxPointsWon = 0, boxPointsRequired = 0;
  std::string lootBoxId = {};
};

// The player's league: which one it is, the trophies, and the game server's latest status. Leagues are bands of
// trophies, counted from 0 in the order of the configuration. It owns the league's race slots and its offline races.
class LeagueManager : public SingletonDontdestroy<LeagueManager>, public LeagueState, public LeagueRaces {
 public:
  using WeightedBoxes = std::vector<WeightedId<int>>;

  static inline Notification<const schema::TLeagueStatusResponse&> onUpdateLeagueStatus;
  static inline Notification<> onEndOfflineRace;
  Notification<> onLeagueRaceStart;     // an online race was found
  Notification<> onLeagueStatusUpdate;  // in place of a status while the connection is simulated

  // --- settings ---
  bool isClient = true;                    // joins the online race that it has found
  bool simulateNetworkConnection = false;  // for developers: no server is asked
  int errorDelay = 3;                      // seconds until a failed status request is repeated

  // --- the leagues. An index outside the list throws. ---
  static int LeaguesCount();
  static LeaguePtr GetLeague(int index);
  static std::string GetLeagueName(int index) { return GetLeague(index)->leagueName; }
  static int GetLeagueRating(int index);  // the trophies at which it begins
  static std::vector<schema::CarModel> GetLeagueCarModels(int index) { return GetLeague(index)->carIds; }
  static std::vector<schema::CarBaseId> GetLeagueCarIds(int index);  // all skins of those models
  static int GetLeagueIndexById(std::string_view id);                // -1 when there is none
  static LeaguePtr GetLeagueByCups(int cups);                        // null without any leagues
  static LeaguePtr NextLeague(const schema::League& league);         // null after the last
  std::string DefaultLeagueId() const override;

  // --- the player ---
  static std::string CurrentLeagueId();
  static int CurrentLeagueIndex();   // 0 before the server has told, -1 for an unknown league
  static LeaguePtr CurrentLeague();  // null for an unknown league
  int PlayerLeagueIndex() const override { return CurrentLeagueIndex(); }
  static int Cups();
  int RecordCups() const override;
  LeaguePtr MaxReachedLeague() const { return GetLeagueByCups(RecordCups()); }
  static bool ModeCanBeUnlocked();

  // --- the boxes that league races give ---
  static WeightedBoxes GetRewardPoolBoxesWithWeight();  // in the player's league
  static const WeightedBoxes& GetAllBoxesWithWeight();  // in all leagues; read once in a process

  // --- the game server's status ---
  void UpdateStatus();
  // Null at first.
  const std::shared_ptr<schema::TLeagueStatusResponse>& LeagueStatus() const { return _leagueStatus; }
  const std::string& TrackId() const { return _trackId; }

  // --- races ---
  LeagueSlotManager& GetLeagueSlotManager() { return _slotManager; }
  int GetSelectedSlot() const override { return _slotManager.GetSelectedSlot(); }
  bool IsTutorial() const override { return _isTutorial; }
  void SetTutorial(bool isTutorial) { _isTutorial = isTutorial; }
  // Of the last league race, also when the game was closed during it.
  int LeagueRaceStartTrophies() const override;
  void SetLeagueRaceStartTrophies(int cups);
  // What the last race has cost; the game server gives it back for some minutes only.
  static bool CanRestoreTrophies();

  void StartLeagueRace();  // searches an online race and joins it
  bool IsLeagueRaceStarted() const { return !_currentRaceToken.empty(); }
  // For a race that was won at once. Calls back after a second.
  void EndLeagueRace(bool enhancedBoxAcquired, std::function<void()> onDone) override;
  const LeagueRaceEndData& RaceEndData() const { return _leagueRaceEndData; }

  const OfflineLeagueRaceManager& OfflineRaces() const { return _offlineManager; }
  bool IsOfflineRace() const { return _offlineManager.IsOfflineRace(); }
  void StartOfflineRace() { _offlineManager.StartRace(); }
  void StartOfflineRaceEx(const std::string& raceId) override { _offlineManager.StartRaceEx(raceId); }
  void CancelOfflineRace() { _offlineManager.CancelRace(); }
  void EndOfflineRace();  // reports it, then asks for the status

  void SetPlayerLeague() override;
  void Init() override;
  void LateInit() override { _slotManager.Init(); }
  static void Describe(FieldTable& table);

 private:
  void OnRaceFound(const schema::TStartRaceSearchResponse& race);
  void OnRequestFailed(const std::exception& error);
  bool SettleTrophiesLocally();
  Routine UpdateStatusAfterDelay();
  Routine TellRaceEnd();

  OfflineLeagueRaceManager _offlineManager;
  LeagueSlotManager _slotManager;
  std::shared_ptr<schema::TLeagueStatusResponse> _leagueStatus;
  std::string _trackId;
  Routine _updateStatusDelayRoutine;
  schema::Bytes _currentRaceToken;
  std::function<void()> _leagueRaceEndCallback;
  LeagueRaceEndData _leagueRaceEndData;
  bool _isTutorial = false;
};

}  // namespace zr
