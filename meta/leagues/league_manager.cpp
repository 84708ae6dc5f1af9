/*
 * Answers which league the player is in and runs the league's online and offline races. Leagues,
 * ratings and boxes are read from the configuration, trophies and the current league from the
 * profile. The status and the race search are asynchronous calls whose failures meet in
 * OnRequestFailed, which asks for the status again after a delay. Init connects the manager to the
 * events of races and of the profile's sync. With a simulated connection the notifications are
 * sent at once and no server is asked.
 */
#include "meta/leagues/league_manager.h"

#include <algorithm>
#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "foundation/time/unbiased_time.h"
#include "foundation/upward/game_server_link.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/modes/mode_race.h"
#include "meta/registry/services_manager.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "schema/find_record.h"
#include "schema/types/ads.h"
#include "schema/types/cars.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/prefabs.h"
#include "schema/types/sync.h"
#include "server/calls/league_calls.h"
#include "server/calls/matchmaking_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/currencies.h"
#include "server/upward/race_servers.h"

namespace zr {

template struct Registered<LeagueManager>;

namespace {

constexpr std::string_view startTrophiesPreference = "leagueRaceStartTrophies";

// The mode that the account has driven last.
std::string SlotPreference() { return "leagueRaceSlot." + *Profile::Instance()->profile.playerTag; }

const std::vector<LeaguePtr>& ConfiguredLeagues() { return RemotePrefabsManager::Prefabs().leagues; }

void AddRewardPool(LeagueManager::WeightedBoxes& boxes, const schema::TLeagueRewardGroup& group) {
  for (const std::string& entry : group.rewardPool) {
    // A malformed entry costs only itself: it is logged, and the rest of the pool is still added.
    if (const std::optional<WeightedId<int>> box = TryParseLootboxWithWeight(entry))
      boxes.push_back(*box);
    else
      LogError("Lootbox with weight parse error");
  }
}

// The constructor does the reading, so the configuration has to be loaded before the first request
// for the list. Pools aren't merged, and a box that is in two groups appears twice.
struct AllLeagueBoxes {
  AllLeagueBoxes() {
    for (const auto& group : RemotePrefabsManager::Prefabs().leagueRewardGroups) AddRewardPool(boxes, *group);
  }
  LeagueManager::WeightedBoxes boxes;
};

}  // namespace

void LeagueManager::Describe(FieldTable& table) {
  table.Field("isClient", &LeagueManager::isClient);
  table.Field("simulateNetworkConnection", &LeagueManager::simulateNetworkConnection);
  table.Field("errorDelay", &LeagueManager::errorDelay);
}

void LeagueManager::Init() {
  SingletonDontdestroy::Init();
  Upward<LeagueState>::Offer(this);
  Upward<LeagueRaces>::Offer(this);
  Upward<TutorialLeagueRaces>::Offer(&_offlineManager);
  // Before the player leaves the result, where he may as well close the game.
  RaceEndController::onResultKnown.Add(this, [this] {
    // Results of other races come here, too, and mustn't end an offline race that doesn't exist.
    if (IsOfflineRace()) EndOfflineRace();
  });
  // The ways on from a race lead to the same mode, also after a restart, unless that has closed since.
  RaceEndController::onRaceStart.Add(this, [this] {
    if (RaceEndController::CurrentMode() == schema::TRaceMode::League)
      Preferences::Set(SlotPreference(), GetSelectedSlot());
  });
  GameServerLink::onSyncSuccess.Add(this, [this] {
    const int slot = Preferences::GetInteger(SlotPreference());
    // A slot that is already selected is kept. The saved one is taken only if it is available now,
    // since it may come from an earlier session.
    if (!_slotManager.IsSlotSelected() && LeagueSlotManager::IsSlotAvailable(slot))
      _slotManager.SelectSlot(slot);
  });
}

// --- the leagues ---

int LeagueManager::LeaguesCount() { return int(ConfiguredLeagues().size()); }

LeaguePtr LeagueManager::GetLeague(int index) { return ConfiguredLeagues().at(size_t(index)); }

int LeagueManager::GetLeagueRating(int index) { return CapAmount(GetLeague(index)->rating); }

std::vector<schema::CarBaseId> LeagueManager::GetLeagueCarIds(int index) {
  std::vector<schema::CarBaseId> cars;
  for (schema::CarModel model : GetLeagueCarModels(index))
    std::ranges::copy(CarInfo::GetBaseIdsByModel(model), std::back_inserter(cars));
  return cars;
}

int LeagueManager::GetLeagueIndexById(std::string_view id) {
  for (int i = 0; i < LeaguesCount(); i++)
    if (GetLeague(i)->id == id) return i;
  return -1;
}

// A league reaches from its own rating up to, but not including, the next one's. With ratings of
// 0, 100 and 300, 99 cups give the first league, 100 the second and 300 the third. The last league
// has no upper end, so the loop leaves it out.
LeaguePtr LeagueManager::GetLeagueByCups(int cups) {
  for (int i = 0; i + 1 < LeaguesCount(); i++)
    if (GetLeagueRating(i) <= cups && cups < GetLeagueRating(i + 1)) return GetLeague(i);
  return At(ConfiguredLeagues(), LeaguesCount() - 1);
}

// A league that isn't in the configuration has the index -1, so the first league comes out as its
// next.
LeaguePtr LeagueManager::NextLeague(const schema::League& league) {
  return At(ConfiguredLeagues(), GetLeagueIndexById(league.id) + 1);
}

std::string LeagueManager::DefaultLeagueId() const {
  return LeaguesCount() > 0 ? *GetLeague(0)->id : std::string();
}

// --- the player ---

std::string LeagueManager::CurrentLeagueId() { return Profile::Server().league->leagueId; }

int LeagueManager::CurrentLeagueIndex() {
  return Profile::Server().league ? GetLeagueIndexById(CurrentLeagueId()) : 0;
}

LeaguePtr LeagueManager::CurrentLeague() { return At(ConfiguredLeagues(), CurrentLeagueIndex()); }

int LeagueManager::Cups() { return Profile::GetCashByType(schema::TCashType::LeagueTrophies); }

int LeagueManager::RecordCups() const { return Profile::Client().stats->leagueCupsCountRecord; }

// The setting has two forms. A number is the collector level to reach, so "7" opens the mode from
// level 7 on. Any other text is taken as the name of a campaign race that has to be complete.
bool LeagueManager::ModeCanBeUnlocked() {
  const std::string condition = RemotePrefabsManager::GetCustomSetting("Leagues");
  if (const std::optional<int> level = ParseInt(condition))
    return CollectionsManager::Instance().CollectorLevels().CollectorLevel() >= *level;
  return CampaignManager::Instance()->IsRaceWithNameComplete(condition);
}

void LeagueManager::SetPlayerLeague() { PlayerContext::Player().league = CurrentLeague(); }

// --- boxes ---

LeagueManager::WeightedBoxes LeagueManager::GetRewardPoolBoxesWithWeight() {
  // Stays empty when the player's league is unknown or its reward group isn't configured.
  WeightedBoxes boxes;
  const LeaguePtr league = CurrentLeague();
  if (!league) return boxes;
  if (const auto group = FindRecord(RemotePrefabsManager::Prefabs().leagueRewardGroups,
                                    &schema::TLeagueRewardGroup::id, league->endRaceRewardGroup))
    AddRewardPool(boxes, *group);
  return boxes;
}

const LeagueManager::WeightedBoxes& LeagueManager::GetAllBoxesWithWeight() {
  return WorldState<AllLeagueBoxes>().boxes;
}

// --- the game server's status ---

void LeagueManager::UpdateStatus() {
  if (simulateNetworkConnection) return onLeagueStatusUpdate.SafetyInvoke();
  // The two requests don't wait for each other. Only a failed status request is repeated; a failed
  // track request is just logged, but the repeat asks for the track again as well.
  server::LeagueStatus()
      .OnResult(this,
                [this](const schema::TLeagueStatusResponse& reply) {
                  // Stored before the listeners are called, so that they find the same status in
                  // LeagueStatus(). The profile is saved after them and thus includes what they
                  // have changed in it.
                  _leagueStatus = std::make_shared<schema::TLeagueStatusResponse>(reply);
                  onUpdateLeagueStatus.SafetyInvoke(reply);
                  Profile::Instance()->SaveProfile();
                })
      .OnError(this, [this](const std::exception& error) { OnRequestFailed(error); });
  server::GetTrack()
      .OnResult(this,
                [this](const schema::TTrackResponse& reply) {
                  // An empty id leaves the earlier track in place.
                  if (reply.id.empty()) return LogError("incorrect track id");
                  _trackId = reply.id;
                })
      .OnError(this, [] { LogError("track id request failed"); });
}

// Failed race searches end here, too. For them the repeat asks for the status and doesn't start a
// new search.
void LeagueManager::OnRequestFailed(const std::exception& error) {
  if (RefusalOf(error))
    LogError("League request failed!{0}", RefusalDetails(error));
  else
    LogInfo("League request failed!");
  // Drops a repeat that is still waiting, so several failures in a row lead to one request and not
  // to one each.
  _updateStatusDelayRoutine.Stop();
  _updateStatusDelayRoutine = StartRoutine(UpdateStatusAfterDelay());
}

// In real time: after a lost race the game's time stands, and a page may wait for the status above the notice that says so.
Routine LeagueManager::UpdateStatusAfterDelay() {
  // With a delay of 0 or less the request goes out again at once. Each new failure starts another
  // wait, so this goes on until a status arrives.
  if (errorDelay > 0) co_await RealSeconds(float(errorDelay));
  UpdateStatus();
}

// --- races ---

int LeagueManager::LeagueRaceStartTrophies() const {
  if (Preferences::Has(startTrophiesPreference)) return Preferences::GetInteger(startTrophiesPreference);
  // Takes the last change back from the present trophies: 120 trophies after a change of 20 give
  // 100, and 120 after a change of -15 give 135.
  return Cups() - int(*Profile::Server().league->lastTrophyChange);  // the race was driven on another device
}

void LeagueManager::SetLeagueRaceStartTrophies(int cups) { Preferences::Set(startTrophiesPreference, cups); }

bool LeagueManager::CanRestoreTrophies() {
  // Both sides are in seconds, and the limit itself still counts. With a timeout of 600, a race
  // that ended 600 seconds ago can be restored, and one of 601 seconds can't.
  return UnbiasedTime::ToUnixSeconds() - Profile::Server().league->lastRaceTimestamp <=
         RemotePrefabsManager::Prefabs().adsRewardsSettings->trophyInsuranceTimeout;
}

void LeagueManager::StartLeagueRace() {
  if (simulateNetworkConnection) return onLeagueRaceStart.SafetyInvoke();
  server::StartRaceSearch()
      .OnResult(this, [this](const schema::TStartRaceSearchResponse& race) { OnRaceFound(race); })
      .OnError(this, [this](const std::exception& error) { OnRequestFailed(error); });
}

// Throws for a malformed address, which makes the search a failed call.
void LeagueManager::OnRaceFound(const schema::TStartRaceSearchResponse& race) {
  // What remains has to be a host and a port: "host:7777" gives "host" and 7777. A port that is
  // missing or no number becomes 0, which the check below rejects together with everything above
  // 65535.
  const std::string address = ReplaceAll(race.url, "http://", "");
  const std::vector<std::string_view> parts = Split(address, ":");
  const int port = ParseInt(At(parts, 1)).value_or(0);
  if (parts[0].empty() || port < 1 || port > std::numeric_limits<uint16_t>::max())
    throw std::runtime_error(Format("'{0}' is no address of a race server", *race.url));
  // Set only after the address has passed, because IsLeagueRaceStarted goes by this token. A
  // malformed address leaves it as it was.
  _currentRaceToken = race.raceToken;
  // Without `isClient` the race is still recorded and announced, but not joined.
  if (isClient)
    Upward<RaceServers>::Get().JoinToServer(std::string(parts[0]), port, race.playerSessionId, {});
  onLeagueRaceStart.SafetyInvoke();
}

// The callback is only stored here, and TellRaceEnd calls it later. While the connection is
// simulated, that routine starts only if SettleTrophiesLocally has found the player's league.
void LeagueManager::EndLeagueRace(bool, std::function<void()> onDone) {
  _leagueRaceEndCallback = std::move(onDone);
  if (!simulateNetworkConnection || SettleTrophiesLocally()) StartRoutine(TellRaceEnd());
}

// Only the game server has the table of trophies, so a simulated race wins none.
bool LeagueManager::SettleTrophiesLocally() {
  const std::string id = CurrentLeagueId();
  if (GetLeagueIndexById(id) < 0) {
    LogError("league id {0} not found!", id);
    return false;
  }
  LogError("no reward data found for league {0}", id);
  // Has to come before the loop below, which may change the player's league. It is filled only
  // when somebody waits for the end of the race.
  if (_leagueRaceEndCallback) _leagueRaceEndData = {.leagueIdBeforeRace = id, .trophiesBeforeRace = Cups()};
  // Each league that the trophies reach overwrites the one before, so the last match stays. With
  // ratings of 0, 100 and 300, 150 trophies write the first league and then the second. This
  // relies on the configuration's rising order.
  for (const LeaguePtr& league : ConfiguredLeagues())
    if (league->rating <= Cups()) Profile::Server().league.Edit().leagueId = league->id;
  Profile::Instance()->SaveProfile();
  return true;
}

Routine LeagueManager::TellRaceEnd() {
  co_await RealSeconds(1);
  // The member is emptied before the call. The callback can therefore set a new one through
  // EndLeagueRace without losing it, and a second routine that finds nothing left calls nobody
  // twice.
  if (const std::function<void()> callback = std::exchange(_leagueRaceEndCallback, {})) callback();
}

// The race is closed in the offline manager before anyone hears of it. Listeners are told right
// after the status request has been made, so they can't count on a new status yet.
void LeagueManager::EndOfflineRace() {
  _offlineManager.EndRace();
  UpdateStatus();
  onEndOfflineRace.SafetyInvoke();
}

}  // namespace zr
