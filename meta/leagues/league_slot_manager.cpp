/*
 * Works out which track each slot offers from the clock and the configuration, and keeps track of
 * which rewards have been collected. Settings and tracks are fetched anew by each query, so no
 * rotation is ever stored. What the object does hold is the chosen slot and, for each slot, the id
 * of the track whose reward was taken. That id is saved as the second at which the track's turn
 * ends, and loading turns it back into an id, which needs a synchronised clock and profile.
 */
#include "meta/leagues/league_slot_manager.h"

#include <algorithm>
#include <limits>

#include "foundation/containers/lists.h"
#include "foundation/saves/local_saves.h"
#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/leagues/league_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "race/session/definitions/race_list.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/server_method.h"
#include "server/profile/profile_save_load.h"
#include "server/rules/currencies.h"
#include "server/upward/friend_party.h"

namespace zr {

namespace {

constexpr int tutorialLeagueSlot = 1;

// Both stay 0 for a slot without a period, which keeps it on its first track.
struct SlotRotation {
  int64_t turns = 0;  // since the offset; negative before it
  int secondsLeft = 0;
};

SlotRotation GetSlotRotation(const schema::TLeagueSlotSettings& setting) {
  const int64_t period = setting.rotationPeriod,
                elapsed = int64_t(UnbiasedTime::ToUnixSeconds()) - setting.rotationOffset;
  if (period <= 0) return {};
  // The remainder of a negative number is negative in C++, so the period is added and the
  // remainder taken again. Ten seconds before the offset, with a period of 3600, this gives 3590.
  const int64_t intoTurn = (elapsed % period + period) % period;
  // Taking off the part of the turn already spent makes the division exact, so it rounds down
  // before the offset too: (-10 - 3590) / 3600 is turn -1, with 10 seconds left. The time left
  // lies between 1 and the period.
  return {(elapsed - intoTurn) / period, int(period - intoTurn)};
}

}  // namespace

int LeagueSlotManager::GetSelectedSlot() const {
  // The player's own choice is kept while a party overrides it, and counts again once the party is
  // gone.
  const FriendParty& party = Upward<FriendParty>::Get();
  return party.IsCreated() ? party.RaceSlot() : _lastSelectedSlotIndex;
}

// --- slots ---

bool LeagueSlotManager::IsLeagueTutorialstep() { return LeagueManager::Instance()->IsTutorial(); }

std::vector<LeagueSlotManager::Setting> LeagueSlotManager::GetSlotSettings() {
  // This is a copy of the list, so the changes for the tutorial don't reach the configuration.
  std::vector<Setting> settings = RemotePrefabsManager::Prefabs().leagueSlotSettings;
  if (!IsLeagueTutorialstep()) return settings;
  std::erase_if(settings, [](const Setting& setting) { return setting->slot == tutorialLeagueSlot; });
  // The longest period is used rather than 0, because 0 would report no time left and pull the
  // minimum over all open slots down to 0. No trophies are needed to open it.
  settings.push_back(std::make_shared<schema::TLeagueSlotSettings>(
      schema::TLeagueSlotSettings{.slot = tutorialLeagueSlot,
                                  .rotationPeriod = std::numeric_limits<int32_t>::max(),
                                  .rotationOffset = 0,
                                  .unlockTrophyCups = 0}));
  return settings;
}

LeagueSlotManager::Setting LeagueSlotManager::GetSlotSetting(int slot) {
  return FindRecord(GetSlotSettings(), &schema::TLeagueSlotSettings::slot, slot);
}

int LeagueSlotManager::GetMaximumSlots() {
  // Slot numbers may have gaps, so this is a bound for loops that start at 1 and not a count. It
  // is 0 without settings.
  int highest = 0;
  for (const Setting& setting : GetSlotSettings()) highest = std::max(highest, *setting->slot);
  return highest;
}

bool LeagueSlotManager::IsSlotAvailable(const Setting& setting) {
  return IsSlotAvailable(LeagueManager::Instance()->RecordCups(), setting);
}

int LeagueSlotManager::GetUnlockCups(int slot) {
  const Setting setting = GetSlotSetting(slot);
  // An unknown slot gives 0, just like one that is open from the beginning.
  return setting ? *setting->unlockTrophyCups : 0;
}

// --- tracks ---

std::vector<LeagueSlotManager::TrackPtr> LeagueSlotManager::GetTracks() {
  std::vector<TrackPtr> tracks = RemotePrefabsManager::Prefabs().tracks;
  if (!IsLeagueTutorialstep()) return tracks;
  std::erase_if(tracks, [](const TrackPtr& track) { return track->slot == tutorialLeagueSlot; });
  // The id has to be a code name from the race list, since GetRaceEventByTrack looks it up there.
  // The minimum version equals the current one, so the track passes the filter in
  // GetTracksForSlot.
  tracks.push_back(
      std::make_shared<schema::Track>(schema::Track{.id = TutorialProcessor::Instance()->LeagueRaceId(),
                                                    .springId = "",
                                                    .minVersion = std::string(server::raceServerVersion),
                                                    .slot = tutorialLeagueSlot}));
  return tracks;
}

std::vector<LeagueSlotManager::TrackPtr> LeagueSlotManager::GetTracksForSlot(int slot) {
  constexpr int comparedVersionParts = 2;
  std::vector<TrackPtr> tracks = FindRecords(GetTracks(), &schema::Track::slot, slot);
  // Rotation indexes count over the filtered list, so tracks that are too new must go before an
  // index is taken. Only the first two parts of the version are compared: the third can't exclude
  // a track.
  std::erase_if(tracks, [](const TrackPtr& track) {
    return CompareVersion(track->minVersion, server::raceServerVersion, comparedVersionParts) > 0;
  });
  return tracks;
}

int LeagueSlotManager::GetCurrentTrackIndexForSlot(int trackCount, int slot) {
  const Setting setting = GetSlotSetting(slot);
  if (trackCount <= 0 || !setting) return -1;
  // Negative turns wrap from the end: with 3 tracks, turn -1 becomes (-1 + 3) % 3 = 2, the last
  // track. The check above also keeps a count of 0 out of this division.
  return int((GetSlotRotation(*setting).turns % trackCount + trackCount) % trackCount);
}

int LeagueSlotManager::GetNextTrackIndexForSlot(int trackCount, int slot) {
  // After the last track comes the first: with 3 tracks, index 2 leads to 3, which becomes 0.
  // Without tracks or a setting the current index is -1, so the result is 0 and not -1.
  const int next = GetCurrentTrackIndexForSlot(trackCount, slot) + 1;
  return next < trackCount ? next : 0;
}

LeagueSlotManager::TrackPtr LeagueSlotManager::GetCurrentTrackForSlot(int slot) {
  const std::vector<TrackPtr> tracks = GetTracksForSlot(slot);
  return At(tracks, GetCurrentTrackIndexForSlot(int(tracks.size()), slot));
}

LeagueSlotManager::TrackPtr LeagueSlotManager::GetNextTrackForSlot(int slot) {
  const std::vector<TrackPtr> tracks = GetTracksForSlot(slot);
  return At(tracks, GetNextTrackIndexForSlot(int(tracks.size()), slot));
}

std::string LeagueSlotManager::GetIconForSlot(int slot) {
  const TrackPtr track = GetCurrentTrackForSlot(slot);
  return track ? *track->icon : std::string();
}

RaceEventPtr LeagueSlotManager::GetRaceEventByTrack(const TrackPtr& track) {
  return track ? RaceListAsset::AllRaces().GetRaceByCodeName(track->id) : nullptr;
}

// --- rotation ---

int LeagueSlotManager::GetNextRotationTimeLeftForSlot(const Setting& setting) {
  return setting ? GetSlotRotation(*setting).secondsLeft : 0;
}

int LeagueSlotManager::GetNextRotationTimestampForSlot(int slot) {
  return CapAmount(int64_t(UnbiasedTime::ToUnixSeconds()) + GetNextRotationTimeLeftForSlot(slot));
}

int LeagueSlotManager::GetMinNextRotationTimeLeftOfSlots() {
  std::vector<int> timesLeft;
  for (const Setting& setting : GetSlotSettings())
    if (IsSlotAvailable(setting)) timesLeft.push_back(GetNextRotationTimeLeftForSlot(setting));
  // The minimum of an empty range is undefined, so having no open slot is handled apart.
  return timesLeft.empty() ? 0 : std::ranges::min(timesLeft);
}

// --- rewards ---

bool LeagueSlotManager::HasReward(int slot) const {
  if (!IsSlotAvailable(slot)) return false;
  const auto collected = _collectedTrackBySlot.find(slot);
  const TrackPtr track = GetCurrentTrackForSlot(slot);
  // A slot without an entry has had nothing collected. An entry for an earlier track doesn't block
  // the reward, since its id differs from the current track's.
  return collected == _collectedTrackBySlot.end() || (track && *track->id != collected->second);
}

bool LeagueSlotManager::HasRewards() const {
  return std::ranges::any_of(GetSlotSettings(),
                             [&](const Setting& setting) { return HasReward(setting->slot); });
}

bool LeagueSlotManager::CollectReward(int slot) {
  const TrackPtr track = GetCurrentTrackForSlot(slot);
  if (!track) return false;
  // The entry must be there before saving, because SaveCollectedRewards asks HasReward for each
  // slot.
  _collectedTrackBySlot[slot] = track->id;
  SaveCollectedRewards();
  return true;
}

// The device stores, for each slot, the second until which its reward counts as collected; 0 while it waits, which it
// also does in a slot that is still locked.
void LeagueSlotManager::SaveCollectedRewards() const {
  std::vector<int>& stored = LocalSaves::Saves().slotsCacheData;
  stored.clear();
  // Position 0 belongs to slot 1, and a number without a setting still takes its place with a 0,
  // so loading can tell slots by position. A reward collected at 10800 with 3600 seconds left is
  // stored as 14400.
  for (int slot = 1; slot <= GetMaximumSlots(); slot++)
    stored.push_back(HasReward(slot) || !IsSlotAvailable(slot) ? 0 : GetNextRotationTimestampForSlot(slot));
  LocalSaves::Save();
}

void LeagueSlotManager::Init() { CoroutineStarter::StartCoroutine(LoadWhenSynchronised(this)); }

// The manager may be destroyed during the wait, so the routine is static and tests its reference
// before touching anything.
Routine LeagueSlotManager::LoadWhenSynchronised(Ref<LeagueSlotManager> self) {
  while (!UnbiasedTime::IsInitialized() || !ProfileSaveLoad::wasSync) co_await NextFrame();
  if (!self) co_return;
  self->_collectedTrackBySlot.clear();
  // Goes up for every stored entry, including those that have run out, so that slot and position
  // stay in step. An entry still running means that the turn in which it was collected isn't over,
  // so the current track is the one to remember.
  int slot = 0;
  for (int collectedUntil : LocalSaves::Saves().slotsCacheData)
    if (const TrackPtr track = GetCurrentTrackForSlot(++slot);
        track && UnbiasedTime::ToUnixSeconds() < collectedUntil)
      self->_collectedTrackBySlot[slot] = track->id;
}

}  // namespace zr
