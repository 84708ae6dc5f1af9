/*
 * Lets code that handles reminders open screens without including them. The calls return nothing,
 * so a caller can't tell whether a screen came up, and through Absent none does.
 */
#pragma once

#include "foundation/upward.h"

namespace zr {

// The screens that a tapped local notification opens.
class ReminderScreens {
 public:
  class Absent;
  virtual ~ReminderScreens() = default;
  virtual void OpenLootboxScreen(bool selectNonEmptySlot) = 0;
  virtual void OpenShopOnDailyReward() = 0;
  virtual void ShowEventHub() = 0;
  virtual void OpenLeagueModeScreen() = 0;
  virtual void ShowInboxMail() = 0;
  virtual void OpenSeasonsScreen(int tab) = 0;  // 0: the race pass, 1: the daily tasks
  virtual void ShowGarageScreen() = 0;
};

// A method added to the interface needs an empty body here too, or this class stays abstract and
// can't be created.
class ReminderScreens::Absent : public ReminderScreens {
  void OpenLootboxScreen(bool) override {}
  void OpenShopOnDailyReward() override {}
  void ShowEventHub() override {}
  void OpenLeagueModeScreen() override {}
  void ShowInboxMail() override {}
  void OpenSeasonsScreen(int) override {}
  void ShowGarageScreen() override {}
};

}  // namespace zr
