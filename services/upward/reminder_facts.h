#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "foundation/upward.h"
#include "platform/core/notification.h"

namespace zr {

// The timers of the meta-game that local notifications remind of.
class ReminderFacts {
 public:
  struct OpeningLootbox {
    std::string boxName;  // not translated
    TimeSpan timeLeft;
  };
  struct LeagueSlot {
    bool hasNextRace = false;  // and the slot is available
    int secondsToRotation = 0;
    std::string goalName;  // of the next race
  };
  struct Season {
    std::string name;
    int secondsTillStart = 0, secondsTillMid = 0, secondsTillOneDayToEnd = 0, secondsTillFinish = 0;
  };
  struct DailyOffer {
    DateTime lastTimeRewardReceived, timeExpiration;
  };

  class Absent;
  virtual ~ReminderFacts() = default;
  virtual std::vector<OpeningLootbox> OpeningLootboxes() const = 0;  // in the order of the slots
  virtual std::vector<LeagueSlot> LeagueSlots() const = 0;           // slot 1 first
  virtual bool IsSeasonUnlocked() const = 0;
  virtual std::optional<Season> NextSeason() const = 0;
  virtual std::optional<Season> CurrentSeason() const = 0;           // only an active and unlocked one
  virtual std::optional<DailyOffer> DailyVaziruruOffer() const = 0;  // only an active one
  virtual std::vector<TimeSpan> BeginnerPacksTimeLeft() const = 0;   // of those that have not expired
  virtual bool IsInRace() const = 0;
  virtual Notification<>& OnUpdateSeasonState() = 0;
  virtual Notification<>& OnUpdateOffers() = 0;
};

class ReminderFacts::Absent : public ReminderFacts {
  std::vector<OpeningLootbox> OpeningLootboxes() const override { return {}; }
  std::vector<LeagueSlot> LeagueSlots() const override { return {}; }
  bool IsSeasonUnlocked() const override { return false; }
  std::optional<Season> NextSeason() const override { return {}; }
  std::optional<Season> CurrentSeason() const override { return {}; }
  std::optional<DailyOffer> DailyVaziruruOffer() const override { return {}; }
  std::vector<TimeSpan> BeginnerPacksTimeLeft() const override { return {}; }
  bool IsInRace() const override { return false; }
  Notification<>& OnUpdateSeasonState() override { return _never; }
  Notification<>& OnUpdateOffers() override { return _never; }

  Notification<> _never;
};

}  // namespace zr
