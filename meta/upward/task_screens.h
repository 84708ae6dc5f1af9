#pragma once

#include <memory>

#include "foundation/upward.h"

namespace zr {

class ActiveCampaignRace;

// The screens to which a task's button leads, other than the shop and those that deep links open.
class TaskScreens {
 public:
  class Absent;
  virtual ~TaskScreens() = default;

  virtual void OpenLootboxScreen(bool selectFilledSlot) = 0;
  virtual void OpenLeagueModeScreen() = 0;
  // null: at the tier of the next race.
  virtual void OpenCampaignScreen(const std::shared_ptr<ActiveCampaignRace>& race) = 0;
  virtual void OpenActualDailyChallenge() = 0;
  virtual void OpenUpgradeScreenOfShownCar() = 0;  // the car on the garage's main platform
  virtual void OpenGarageScreen() = 0;
  virtual void OpenDailyTasks() = 0;  // in the race pass
};

class TaskScreens::Absent : public TaskScreens {
  void OpenLootboxScreen(bool) override {}
  void OpenLeagueModeScreen() override {}
  void OpenCampaignScreen(const std::shared_ptr<ActiveCampaignRace>&) override {}
  void OpenActualDailyChallenge() override {}
  void OpenUpgradeScreenOfShownCar() override {}
  void OpenGarageScreen() override {}
  void OpenDailyTasks() override {}
};

}  // namespace zr
