/*
 * Works out which screen a task's button should lead to, and opens it. GetScreenInfo tries the
 * configured screens in order with ScreenIsAvailable, falls back from the last one when none is
 * open to the player, and reports in canGo whether there is anywhere to go. GoToTask treats the
 * daily tasks separately and hands the rest to GoToScreen, which opens what it is given without
 * asking ScreenIsAvailable again, so the choice has to be made before.
 */
#include "meta/new_user_tasks/task_navigation.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/features/features_locker.h"
#include "meta/upward/shop_screens.h"
#include "meta/upward/task_screens.h"
#include "server/profile/profile.h"

namespace zr {

using schema::DailyTaskScreen;

namespace {

bool IsWeeklyChallengeActive() {
  // The manager may be absent; that counts as no active challenge, and the button then leads to
  // the event hub.
  const Ref<WeeklyChallengeManager> challenge = WeeklyChallengeManager::Instance();
  return challenge && challenge->IsChallengeActive();
}

// The last unfinished race in the last unlocked chapter of the tier that was open last; null when there is none.
std::shared_ptr<ActiveCampaignRace> FindCampaignRaceForTasks() {
  const CampaignTierPtr tier =
      At(CampaignManager::Instance()->Tiers(), *Profile::Client().lastOpenedCampaignTier);
  if (!tier) return nullptr;
  // Walking backwards, the first unlocked chapter is the last one. Its answer is final: if it has
  // no unfinished race, null is returned and earlier chapters are not searched.
  for (const CampaignChapterPtr& chapter : tier->Chapters() | std::views::reverse)
    if (chapter->IsUnlocked()) return chapter->GetLastNotFinishedRace();
  return nullptr;
}

}  // namespace

bool NewUserTasksScreenValidator::ScreenIsAvailable(DailyTaskScreen screen) {
  switch (screen) {
    case DailyTaskScreen::LootboxScreen: return !Tutorial().EnableTutorial();
    case DailyTaskScreen::LeagueModeScreen: return FeaturesLocker::IsUnlocked(Feature::Leagues);
    case DailyTaskScreen::ChallengeHub:
      // Either kind of challenge is enough to open the hub, while each challenge screen below also
      // needs its own manager and feature.
      return FeaturesLocker::IsUnlocked(Feature::Events) ||
             FeaturesLocker::IsUnlocked(Feature::WeeklyChallenges);
    case DailyTaskScreen::DailyChallengeScreen:
      return DailyChallengeManager::Instance() && FeaturesLocker::IsUnlocked(Feature::Events);
    case DailyTaskScreen::WeeklyChallengeScreen:
      return WeeklyChallengeManager::Instance() && FeaturesLocker::IsUnlocked(Feature::WeeklyChallenges);
    // This is a range check on the enumerators' order: the screens after None up to GarageScreen
    // that have no case above are open to everyone, and None or a number outside the range is
    // refused. A screen added behind GarageScreen would be refused here too.
    default: return screen > DailyTaskScreen::None && screen <= DailyTaskScreen::GarageScreen;
  }
}

DailyTaskScreen NewUserTasksScreenValidator::GetFallbackScreen(DailyTaskScreen screen) {
  switch (screen) {
    // None stays None, so that "no screen" does not turn into the garage.
    case DailyTaskScreen::None: return screen;
    case DailyTaskScreen::DailyChallengeScreen:
    case DailyTaskScreen::WeeklyChallengeScreen: return DailyTaskScreen::ChallengeHub;
    default: return DailyTaskScreen::GarageScreen;
  }
}

ScreenToGo NewUserTasksScreenValidator::GetScreenInfo(const std::vector<DailyTaskScreen>& screens) {
  for (DailyTaskScreen screen : screens)
    if (ScreenIsAvailable(screen)) return {screen, true};
  // A None at the end of the list switches the fallback off: the result is None with canGo false.
  // A None further forward is just skipped by the loop.
  if (screens.empty() || screens.back() == DailyTaskScreen::None) return {};
  const DailyTaskScreen fallback = GetFallbackScreen(screens.back());
  // Two steps are enough. With the weekly challenge and the hub both locked,
  // {WeeklyChallengeScreen} falls back to ChallengeHub and from there to GarageScreen, which is
  // always available.
  return {ScreenIsAvailable(fallback) ? fallback : GetFallbackScreen(fallback), true};
}

// The daily tasks are a part of the race pass, which is none of the screens that the configuration can name.
void TaskNavigation::GoToTask(schema::TDailyTaskType type, DailyTaskScreen screen) {
  // While the daily tasks are locked, the task uses its configured screen like any other.
  if (type == schema::TDailyTaskType::complete_daily_tasks && FeaturesLocker::IsUnlocked(Feature::DailyTasks))
    Upward<TaskScreens>::Get().OpenDailyTasks();
  else
    GoToScreen(screen);
}

void TaskNavigation::GoToScreen(DailyTaskScreen screen) {
  using Tab = ShopScreens::CenteredOn;
  TaskScreens& screens = Upward<TaskScreens>::Get();
  ShopScreens& shop = Upward<ShopScreens>::Get();
  switch (screen) {
    case DailyTaskScreen::None: return;
    case DailyTaskScreen::LootboxScreen: return screens.OpenLootboxScreen(true);
    case DailyTaskScreen::LeagueModeScreen: return screens.OpenLeagueModeScreen();
    case DailyTaskScreen::ChallengeHub: return DeepLinkManager::OpenScreenAndScene("EventHUBScreen");
    // The race may be null here, which opens the campaign in the same way as CampaignScreen does
    // below.
    case DailyTaskScreen::CampaignActualScreen: return screens.OpenCampaignScreen(FindCampaignRaceForTasks());
    // Glintgold pairs with Gears and vaziruru with Gold, the same pairing that the task texts use,
    // so these two lines are not mixed up.
    case DailyTaskScreen::ShopGlintgoldSection: return shop.Open(Tab::Gears);
    case DailyTaskScreen::ShopVaziruruSection: return shop.Open(Tab::Gold);
    case DailyTaskScreen::ShopResourceLootboxSection: return shop.Open(Tab::MaterialLootbox);
    case DailyTaskScreen::ShopCarLootboxSection: return shop.Open(Tab::VehicleLootbox);
    case DailyTaskScreen::DailyChallengeScreen: return screens.OpenActualDailyChallenge();
    case DailyTaskScreen::WeeklyChallengeScreen:
      return DeepLinkManager::OpenScreenAndScene(IsWeeklyChallengeActive() ? "WeeklyChallengeScreen"
                                                                           : "EventHUBScreen");
    case DailyTaskScreen::UpgradeScreen: return screens.OpenUpgradeScreenOfShownCar();
    case DailyTaskScreen::CampaignScreen: return screens.OpenCampaignScreen(nullptr);
    case DailyTaskScreen::GarageScreen: return screens.OpenGarageScreen();
  }
}

}  // namespace zr
