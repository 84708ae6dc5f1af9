#pragma once

#include "meta/upward/task_screens.h"
#include "platform/scene/object.h"
#include "services/upward/reminder_screens.h"

namespace zr {

// Leads from a task's button and from a tapped notification to the screen of whichever family it names.
class MenuRoutes : public Component, public TaskScreens, public ReminderScreens {
 public:
  void OnCreated() override;

 private:
  void OpenLootboxScreen(bool selectFilledSlot) override;
  void OpenLeagueModeScreen() override;
  void OpenCampaignScreen(const std::shared_ptr<ActiveCampaignRace>& race) override;
  void OpenActualDailyChallenge() override;
  void OpenUpgradeScreenOfShownCar() override;
  void OpenGarageScreen() override;
  void OpenDailyTasks() override;
  void OpenShopOnDailyReward() override;
  void ShowEventHub() override;
  void ShowInboxMail() override;
  void OpenSeasonsScreen(int tab) override;
  void ShowGarageScreen() override { OpenGarageScreen(); }
};

}  // namespace zr
