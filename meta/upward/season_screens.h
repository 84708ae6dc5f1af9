#pragma once

#include "foundation/upward.h"
#include "server/rules/currencies.h"

namespace zr {

// The race pass screen and the season's popups.
class SeasonScreens {
 public:
  class Absent;
  virtual ~SeasonScreens() = default;

  // What the player was told before his tap isn't named again.
  virtual void OpenRewardPopup(const ItemList& rewards, bool isAnnounced) = 0;
  virtual void OpenLevelUpPopup(const ItemList& rewards) = 0;
  virtual void OpenDescriptionPopup() = 0;
  virtual bool IsClaiming() const = 0;  // the race pass screen is open and collects a reward
};

class SeasonScreens::Absent : public SeasonScreens {
  void OpenRewardPopup(const ItemList&, bool) override {}
  void OpenLevelUpPopup(const ItemList&) override {}
  void OpenDescriptionPopup() override {}
  bool IsClaiming() const override { return false; }
};

}  // namespace zr
