#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/life.h"
#include "platform/scene/routine.h"
#include "race/session/definitions/race_event.h"
#include "schema/types/analytics.h"
#include "schema/types/leagues.h"

namespace zr {

// League races are offered in slots, counted from 1. Each slot rotates through its tracks on a schedule that all players
// share, opens at a number of trophies, and has a reward for every new track, whose collection this device remembers.
// During the leagues tutorial slot 1 holds the tutorial's race and doesn't rotate. LeagueManager owns it.
//
// Whatever a slot lacks is null.
class LeagueSlotManager : public Living {
 public:
  using Setting = std::shared_ptr<schema::TLeagueSlotSettings>;
  using TrackPtr = std::shared_ptr<schema::Track>;

  void Init();  // reads the collected rewards once the server's time and configuration are known

  // --- the player's choice ---
  void SelectSlot(int slot) { _lastSelectedSlotIndex = slot; }
  int GetSelectedSlot() const;  // a friends' party chooses for its members; -1 at first
  bool IsSlotSelected() const { return GetSelectedSlot() > 0; }
  RaceEventPtr GetCurrentRaceEvent() const { return GetRaceEventForSlot(GetSelectedSlot()); }

  // --- slots ---
  static bool IsLeagueTutorialstep();
  static std::vector<Setting> GetSlotSettings();
  static Setting GetSlotSetting(int slot);
  static int GetMaximumSlots();  // the highest number
  static bool IsSlotAvailable(int slot) { return IsSlotAvailable(GetSlotSetting(slot)); }
  static bool IsSlotAvailable(const Setting& setting);
  static bool IsSlotAvailable(int cups, const Setting& setting) {
    return setting && cups >= setting->unlockTrophyCups;
  }
  static int GetUnlockCups(int slot);

  // --- tracks ---
  static std::vector<TrackPtr> GetTracks();
  static std::vector<TrackPtr> GetTracksForSlot(int slot);           // that this version of the game has
  static int GetCurrentTrackIndexForSlot(int trackCount, int slot);  // -1 without tracks or a setting
  static int GetNextTrackIndexForSlot(int trackCount, int slot);
  static TrackPtr GetCurrentTrackForSlot(int slot);
  static TrackPtr GetNextTrackForSlot(int slot);
  static std::string GetIconForSlot(int slot);
  // The race list also knows the tutorial's races.
  static RaceEventPtr GetRaceEventByTrack(const TrackPtr& track);
  static RaceEventPtr GetRaceEventForSlot(int slot) {
    return GetRaceEventByTrack(GetCurrentTrackForSlot(slot));
  }
  static RaceEventPtr GetNextRaceEventForSlot(int slot) {
    return GetRaceEventByTrack(GetNextTrackForSlot(slot));
  }

  // --- rotation, in seconds; 0 for a slot that doesn't rotate ---
  static int GetNextRotationTimeLeftForSlot(int slot) {
    return GetNextRotationTimeLeftForSlot(GetSlotSetting(slot));
  }
  static int GetNextRotationTimeLeftForSlot(const Setting& setting);
  static int GetNextRotationTimestampForSlot(int slot);
  static int GetMinNextRotationTimeLeftOfSlots();  // of the open ones

  // --- rewards ---
  bool HasReward(int slot) const;
  bool HasRewards() const;
  bool CollectReward(int slot);  // false when the slot has no track

 private:
  static Routine LoadWhenSynchronised(Ref<LeagueSlotManager> self);
  void SaveCollectedRewards() const;

  int _lastSelectedSlotIndex = -1;
  std::map<int, std::string> _collectedTrackBySlot;
};

}  // namespace zr
