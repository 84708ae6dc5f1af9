#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// What sounds, sound banks and music ask of the limited-time global events.
class GlobalEventSounds {
 public:
  class Absent;
  virtual ~GlobalEventSounds() = default;

  virtual std::string TrySwitchSound(const std::string& name) const = 0;  // its seasonal variant, or itself
  virtual std::vector<schema::UniqueEvent> ActiveEvents() const = 0;      // in the configuration's order
  virtual std::optional<schema::UniqueEvent> FirstVisibleEvent() const = 0;
  virtual schema::UniqueEvent GetCurrentRaceGlobalEvent() const = 0;  // None when the race belongs to none

  // The events whose banks and music a race or the menus may use.
  std::vector<schema::UniqueEvent> EventsFor(bool isRace) const {
    return isRace ? std::vector{GetCurrentRaceGlobalEvent()} : ActiveEvents();
  }
};

class GlobalEventSounds::Absent : public GlobalEventSounds {
  std::string TrySwitchSound(const std::string& name) const override { return name; }
  std::vector<schema::UniqueEvent> ActiveEvents() const override { return {}; }
  std::optional<schema::UniqueEvent> FirstVisibleEvent() const override { return {}; }
  schema::UniqueEvent GetCurrentRaceGlobalEvent() const override { return schema::UniqueEvent::None; }
};

}  // namespace zr
