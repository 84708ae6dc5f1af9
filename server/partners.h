#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/settings/race_kinds.h"
#include "foundation/upward.h"
#include "platform/core/promise.h"
#include "schema/containers.h"
#include "schema/types/common.h"

// What the server connection and the profile ask of the layers above. Each answers for itself with Upward::Offer. What
// they are told goes through notifications: see NetworkServiceManager and Profile.

namespace zr {

class OwnedCar;

// The race that is on, as server calls report it.
class RaceFactsPartner {
 public:
  struct Result {
    bool isWinner = false, isMvp = false;
  };
  virtual ~RaceFactsPartner() = default;

  virtual bool IsRaceActive() const { return false; }
  virtual bool IsLeague() const { return false; }
  virtual std::string PlayerId() const { return {}; }
  virtual std::optional<Result> PlayerResult() const { return {}; }  // none until it is settled
  virtual int GetCountByAllCars(std::string_view /*playerId*/, RaceStatsType) const { return 0; }
};

// The network of race servers.
class RaceNetworkPartner {
 public:
  virtual ~RaceNetworkPartner() = default;

  virtual schema::Map<std::string, int32_t> Pings() const { return {}; }  // milliseconds by region
  virtual void JoinToServer(const std::string& /*host*/, int /*port*/, const std::string& /*playerSessionId*/,
                            const std::string& /*playerId*/) {}
};

class LeaguePartner {
 public:
  virtual ~LeaguePartner() = default;

  virtual int SelectedSlot() const { return -1; }
  virtual int RecordCups() const { return 0; }
  virtual std::string DefaultLeagueId() const { return {}; }
  virtual void StartOfflineRace(const std::string& /*raceId*/) {}
};

// Cars and skins that can't be had in this season.
class CarAvailabilityPartner {
 public:
  virtual ~CarAvailabilityPartner() = default;
  virtual bool IsDisabledSkin(schema::CarBaseId) const { return false; }
};

// The bonuses that a fleet's cars have together; one for each fleet.
class FleetSynergy {
 public:
  virtual ~FleetSynergy() = default;
  virtual void SetFleetCars(const std::vector<std::shared_ptr<OwnedCar>>&) {}
};
class SynergyPartner {
 public:
  virtual ~SynergyPartner() = default;
  virtual std::shared_ptr<FleetSynergy> Create() const { return std::make_shared<FleetSynergy>(); }
};

// Named items that rewards and prices are made of.
class ItemsPartner {
 public:
  virtual ~ItemsPartner() = default;
  virtual void RegisterCar(std::string_view /*baseId*/) {}
  virtual void RegisterCommon() {}  // universal parts and currencies
  virtual void RegisterConfiguration() {
  }  // lootboxes, boosters, events and what else the configuration names
  virtual void Add(std::string_view /*id*/, int /*amount*/) {}
};

// The lessons that are taught in blocks.
class TutorialBlocksPartner {
 public:
  virtual ~TutorialBlocksPartner() = default;
  virtual void SkipAll() {}
  virtual void ProcessPendingBlocks() {}
  virtual bool IsUpgradeLessonComplete() const { return false; }
};

// Signing in through other companies' accounts, and the player's friends there.
class SocialPartner {
 public:
  virtual ~SocialPartner() = default;
  virtual Promise<schema::TSocialNetwork> Login(schema::TSocialNetworkType) {
    return Promise<schema::TSocialNetwork>::Rejected(std::runtime_error("Signing in there is not available"));
  }
  virtual bool IsInFriendGroup() const { return false; }
};

// Popups that this layer opens.
class PopupPartner {
 public:
  virtual ~PopupPartner() = default;
  // `onClosed` runs whichever way the player closes it; at once while there are no popups.
  virtual void ShowSignInWarning(std::function<void()> onClosed) { onClosed(); }
  virtual void ShowLevelUp() {}  // unless it is shown already
  virtual void ShowWaiting(float /*seconds, at most*/) {}
  virtual void HideWaiting() {}
  virtual void ShowRewards(const std::vector<std::string>& /*items*/, std::function<void()> onCollected) {
    onCollected();
  }
};

}  // namespace zr
