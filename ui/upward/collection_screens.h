/*
 * Declares the calls that open the collection screen at its start, an achievement or an upgrade,
 * with an Absent variant that opens nothing.
 */
#pragma once

#include <functional>
#include <string>

#include "foundation/upward.h"
#include "schema/types/enumerations.h"

namespace zr {

// The screen of the collections, which is also the player's profile.
class CollectionScreens {
 public:
  class Absent;
  virtual ~CollectionScreens() = default;

  virtual void Open(std::function<void()> onOpened) = 0;
  virtual void OpenAchievementTab(const std::string& achievementId) = 0;
  virtual void OpenUpgradeTab(const std::string& setId, schema::CarModel model, bool showInfo) = 0;
};

class CollectionScreens::Absent : public CollectionScreens {
  // Reports at once, so a caller that continues in the callback isn't left waiting. The callback
  // must not be empty.
  void Open(std::function<void()> onOpened) override { onOpened(); }
  void OpenAchievementTab(const std::string&) override {}
  void OpenUpgradeTab(const std::string&, schema::CarModel, bool) override {}
};

}  // namespace zr
