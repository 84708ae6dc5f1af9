/*
 * Leads the player through the first upgrade of a car and then points at the select button. The
 * main lesson begins on a race's popup and passes through the car list to the upgrade screen,
 * where one step blocks input and the next gives it back. UpgradeManager carries the state between
 * steps: the first step sets isTutorial, later conditions ask for it, and OnCompleteTutorial
 * clears it. The same function sets showFingerOnSelectButton, on which the second lesson waits.
 */
#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "meta/inventory/inventory.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/core/log.h"
#include "race/session/scene/race.h"
#include "schema/types/campaign.h"
#include "server/cars/car_utils.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/tutorial/lessons/lesson_builder.h"
#include "ui/tutorial/lessons/lessons.h"

namespace zr {
namespace {

using UpgradeLesson = DynamicTutorialInitializerCarUpgrade;

// The result can be null, so callers have to test it.
Ref<UpgradeScreen> ExistingUpgradeScreen() {
  return ScreenController::Instance().GetScreen<UpgradeScreen>(false);
}

// The screen has two switches of opposite sense, which are kept in step here. Without a screen the
// call does nothing, so it can also be made after the player has left.
void SetUpgradeScreenInput(bool isOn) {
  const Ref<UpgradeScreen> screen = ExistingUpgradeScreen();
  if (!screen) return;
  screen->buttonsAreBlocked = !isOn;
  screen->SetAcceptInput(isOn);
}

void BeginUpgradeLesson() {
  UpgradeManager::Instance()->isTutorial = true;
  // These unlocks are only temporary; OnCompleteTutorial repeats them with Unlock when the lesson
  // is done.
  FeaturesLocker::UnlockNonPersistent(Feature::CarUpgradeScreen);
  FeaturesLocker::UnlockNonPersistent(Feature::CarListScreen);
}

// The car list also opens when a change of car is required. The lesson doesn't run then, as the
// player has something else to do there.
bool CanSelectCarToUpgrade() {
  return UpgradeManager::Instance()->isTutorial && UpgradeLesson::CurrentCarCanBeUpgraded() &&
         !CarListScreen::CarChangeRequired() && DynamicTutorialHelper::IsScreenReady<CarListScreen>();
}

LessonBuilder::Description DescribeFirstUpgrade() {
  LessonBuilder lesson(DynamicTutorialBlockType::CarUpgradeOnCampaignRaceInfoPopup);
  lesson.AddReturnStep<DynamicTutorialStepComics>(
      "can_start_upgrade",
      {.canRun =
           [] {
             return !UpgradeLesson::UpgradeTutorialCanBeSkipped() &&
                    UpgradeLesson::UpgradeTutorialCanBeStarted();
           },
       .onComplete =
           [] { LogInfo("TUTOR_DEBUG: CarUpgradeOnCampaignRaceInfoPopup.have_enough_parts: On Complete!"); },
       .onActivate = &BeginUpgradeLesson},
      DynamicTutorialComicsType::CarLowRank);
  // The comic's reward has covered the race's popup, whose return must not count as the player's move.
  lesson.Add<DynamicTutorialStepCatchScreenChange>(
      "goToCarList",
      {.canRun = [] { return DynamicTutorialHelper::IsScreenReady<CampaignRaceInfoPopUp>(); }});
  // For who has left the race's popup by another way than the car.
  lesson.Add<DynamicTutorialStepCatchScreenChangeTo<UpgradeScreen>>(
      "select_car",
      {.canRun = &CanSelectCarToUpgrade,
       .canSkip = [] { return DynamicTutorialHelper::IsScreenReady<UpgradeScreen>(); },
       .onComplete = [] { LogInfo("TUTOR_DEBUG: CarUpgradeOnCarList.selectCarStep: On Complete!"); }});
  // The comic about levels waits behind the screen's question mark.
  lesson.Add<DynamicTutorialStepSilent>("how_to_upgrade",
                                        {.canRun = &UpgradeLesson::CanRunUpgradeScreenBlock,
                                         .onActivate = &UpgradeLesson::DisableInputForUpgradeScreen});
  // The step before has blocked the screen's input. Without switching it on here, the player
  // couldn't tap the button that this step asks for.
  lesson.Add<DynamicTutorialStepCatchTap>("upgrade_car_tap_upgrade",
                                          {.canRun = &UpgradeLesson::CanRunUpgradeScreenBlock,
                                           .onActivate = &UpgradeLesson::EnableInputForUpgradeScreen});
  lesson.Add<DynamicTutorialStepCatchTap>("upgrade_car_tap_confirm");
  return lesson.Finish(&UpgradeLesson::OnCompleteTutorial);
}

LessonBuilder::Description DescribeFingerOnSelectButton() {
  // Bound to true this tells that the finger is wanted, bound to false that it isn't. On a ready
  // upgrade screen after the main lesson just one of the two holds, so the step either runs or is
  // skipped; anywhere else neither does, and it waits.
  const auto isDue = [](bool showsFinger) {
    return DynamicTutorialHelper::IsScreenReady<UpgradeScreen>() && UpgradeLesson::MainBlockIsComplete() &&
           UpgradeManager::Instance()->showFingerOnSelectButton == showsFinger;
  };
  LessonBuilder lesson(DynamicTutorialBlockType::CarUpgradeFingerOnSelectButton);
  lesson.AddReturnStep<DynamicTutorialStepCatchScreenChange>(
      "upgrade_car_finger_on_select", {.canRun = std::bind_front(isDue, true),
                                       .canSkip = std::bind_front(isDue, false),
                                       .onComplete = &UpgradeLesson::OnCompleteFingerOnSelectButtonBlock,
                                       .onUpdate = &UpgradeLesson::EnableInputForUpgradeScreen});
  // The same handler serves the step and the block. It only clears a flag, so running twice does
  // no harm.
  return lesson.Finish(&UpgradeLesson::OnCompleteFingerOnSelectButtonBlock);
}

}  // namespace

BlockInitializationList UpgradeLesson::GetInitializationList() {
  return {DescribeFirstUpgrade(), DescribeFingerOnSelectButton()};
}

// The popup's readiness is tested first, because the popup itself is asked further on.
bool UpgradeLesson::UpgradeTutorialCanBeStarted() {
  return DynamicTutorialHelper::IsScreenReady<CampaignRaceInfoPopUp>() && CurrentCarCanBeUpgraded() &&
         ScreenController::Instance().GetScreen<CampaignRaceInfoPopUp>()->IsRaceAvailable() &&
         UnlockRaceIsReached();
}

// There is no answer before the inventory exists or during a race, so both count as no.
bool UpgradeLesson::CurrentCarCanBeUpgraded() {
  if (!Inventory::Instance() || Race::Instance()) return false;
  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // A car at the highest level has no next one to pay for, so its resources aren't even looked at.
  return car && car->Level() != UpgradeManager::MaxCarLevel() &&
         UpgradeManager::EnoughResourcesToLevelUp(car->ModelId(), car->Level());
}

// The race that opens upgrades is named in the remote settings. It counts as reached while the
// popup shows it, before it has been driven, or once it has been won. The second way serves a
// player who now looks at some other race.
bool UpgradeLesson::UnlockRaceIsReached() {
  const std::string unlockRace = RemotePrefabsManager::GetCustomSetting("RaceToUnlockUpgrade");
  const CampaignRacePtr& shown = CampaignRaceInfoPopUp::SelectedCampaignRace();
  if (shown && *shown->Prefab().name == unlockRace) {
    LogInfo("TUTOR: UnlockRaceIsReached. Current race is unlock race({0})! Return true!", unlockRace);
    return true;
  }
  if (!CampaignManager::Instance()->IsRaceWithNameAlreadyWon(unlockRace)) return false;
  LogInfo("TUTOR: UnlockRaceIsReached. Race was won previously ({0})!", unlockRace);
  return true;
}

// Level 1 gives false, and the lesson may start. From level 2 on the player has evidently upgraded
// this car before, and the first step's condition keeps the lesson away, whichever car is current.
bool UpgradeLesson::UpgradeTutorialCanBeSkipped() {
  return CarUtils::GetPlayerCarLevel(schema::CarModel::Slugward) > 1;
}

bool UpgradeLesson::MainBlockIsComplete() { return TutorialManager::IsCarUpgradeBlockCompleted(); }

bool UpgradeLesson::CanRunUpgradeScreenBlock() {
  return UpgradeManager::Instance()->isTutorial && DynamicTutorialHelper::IsScreenReady<UpgradeScreen>() &&
         CarOnUpgradeScreenCanBeUpgraded();
}

// Judges the car shown on the upgrade screen, which need not be the fleet's current one that
// CurrentCarCanBeUpgraded looks at.
bool UpgradeLesson::CarOnUpgradeScreenCanBeUpgraded() {
  const UpgradeScreen::CarPtr& car = UpgradeScreen::Car();
  return ExistingUpgradeScreen() && car &&
         UpgradeManager::EnoughResourcesToLevelUp(car->ModelId(), car->Level());
}

void UpgradeLesson::EnableInputForUpgradeScreen() { SetUpgradeScreenInput(true); }

void UpgradeLesson::DisableInputForUpgradeScreen() { SetUpgradeScreenInput(false); }

// Turns the temporary unlocks into lasting ones and hands over to the lesson with the finger.
// Input is switched on as well, in case the lesson ends between the step that blocks it and the
// one that frees it.
void UpgradeLesson::OnCompleteTutorial() {
  FeaturesLocker::Unlock(Feature::CarListScreen);
  FeaturesLocker::Unlock(Feature::CarUpgradeScreen);
  UpgradeManager::Instance()->isTutorial = false;
  UpgradeManager::Instance()->showFingerOnSelectButton = true;
  EnableInputForUpgradeScreen();
}

void UpgradeLesson::OnCompleteFingerOnSelectButtonBlock() {
  // From here on the condition for skipping holds instead of the one for running, so the finger
  // doesn't come back.
  UpgradeManager::Instance()->showFingerOnSelectButton = false;
}

}  // namespace zr
