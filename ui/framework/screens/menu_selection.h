#pragma once

#include <memory>

#include "platform/core/world_state.h"

namespace zr {

class ActiveCampaignChapter;
class ActiveCampaignRace;
class ActiveGameEvent;
class OwnedCar;
struct ActiveDailyChallengeRace;

// What the player has picked on the screens that are open, for the widgets that show something about it. Each screen
// writes its own members, and clears them when it leaves the stack.
struct MenuSelection {
  static MenuSelection& Current() { return WorldState<MenuSelection>(); }

  // Only the event or race for which cars are looked at. A friend may have led from its page to the leagues, or a car's
  // missing parts to another race, and what was picked before is still there.
  MenuSelection OfHighestPage() const;
  std::shared_ptr<ActiveGameEvent> OpenEvent() const { return OfHighestPage().gameEvent; }

  // --- EventDetailsScreen ---
  std::shared_ptr<ActiveGameEvent> gameEvent;
  bool isWaitingForEventCar = false;
  // --- CampaignRaceInfoPopUp ---
  std::shared_ptr<ActiveCampaignChapter> campaignChapter;
  std::shared_ptr<ActiveCampaignRace> campaignRace;
  // --- DailyChallengeScreen ---
  std::shared_ptr<ActiveDailyChallengeRace> dailyChallengeRace;
  bool isWaitingForDailyChallengeCar = false;
  // --- WeeklyChallengeScreen ---
  bool isWaitingForWeeklyChallengeCar = false;
  // --- UpgradeScreen ---
  std::shared_ptr<OwnedCar> upgradeCar;
  // --- LootboxSceneScreen ---
  int lootboxSlot = 0;
};

}  // namespace zr
