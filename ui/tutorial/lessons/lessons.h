#pragma once

#include <string_view>

#include "meta/tutorial/blocks/tutorial_initializer.h"

// Each feature describes its lessons here. A call builds new blocks and changes nothing else. What the steps say is in
// content/ui/screens/DynamicTutorialPopup.layout, and which lesson goes first in content/prefabs/tutorial.json.

namespace zr {

// The way to the first race, a race for another class of car, and revving the engine at the start.
struct DynamicTutorialInitializerCampaign {
  static BlockInitializationList GetInitializationList();

  static bool IsCampaignFresh();  // no goal of any race has been reached
};

// The first upgrade, from a campaign race's popup, and the way back to that race.
struct DynamicTutorialInitializerCarUpgrade {
  static BlockInitializationList GetInitializationList();

  static bool UpgradeTutorialCanBeStarted();
  static bool CurrentCarCanBeUpgraded();
  static bool UnlockRaceIsReached();
  static bool UpgradeTutorialCanBeSkipped();  // the first car has been upgraded already
  static bool MainBlockIsComplete();
  static bool CanRunUpgradeScreenBlock();
  static bool CarOnUpgradeScreenCanBeUpgraded();
  static void EnableInputForUpgradeScreen();
  static void DisableInputForUpgradeScreen();
  static void OnCompleteTutorial();
  static void OnCompleteFingerOnSelectButtonBlock();
};

// The first league race, its box, and the trophy road, with which the first-run tutorial ends.
struct DynamicTutorialInitializerLeagues {
  static BlockInitializationList GetInitializationList();

  // The trophy road's lesson, whose end is the tutorial's, waits for this. Its reward may come before the leagues are open, as
  // the player may have won the trophies on another device.
  static bool IsOver();
  static bool IsTriggered(std::string_view uid);
  static bool LootboxInProgressOrReadyToLoot();
  static bool PlayerIsMvp();
  static bool IsFirstMilestoneClaimed();
  // For a lesson that was broken off during its race, once that has been left, and for one that can't come any more. What
  // its end unlocks doesn't wait for another race.
  static void ConcludeOutsideRace();
  static void OnCompleteLeagueTutorial();
  static void OnCompleteBoxBlock();
  static void OnCompleteTrophiesBlock();
};

// A tour of the collections' sections: car, skin, achievement and level. It passes over those with nothing to claim.
struct DynamicTutorialInitializerCollections {
  static BlockInitializationList GetInitializationList();

  static bool TutorialCanBeStarted();
  static bool CanStartCollectionTutorial();
  static bool CollectionsScreenStepCanBeStarted();
  static bool CanClaimVechicleTabCard();
  static bool CanClaimSkinTabCard();
  static bool CanClaimProfileTabLevel();
  static bool CanClaimCommonAchievementTabCard();
  static void OnCompleteTutorial();
};

// The first daily challenge, with a fixed class and car.
struct DynamicTutorialInitializerChallenges {
  static BlockInitializationList GetInitializationList();

  static bool TutorialAvailable();
  static void ActivateTutorialModeForDailyChallenges();
  static void OnCompleteTutorial();
};

// The weekly challenge, the choice of a car for it, and its two tabs after the first race.
struct WeeklyChallengesInitializer {
  static BlockInitializationList GetInitializationList();

  static bool TutorialAvailable();
  static bool StepIsComplete(DynamicTutorialBlockType block);  // a skipped one isn't
  static bool PlayerHasCarOfNeededTier();
  static bool CurrentCarIsOfNeededTier();
  static void OnCompleteTutorial();
};

// The rows of the race pass, and the daily tasks when the player first looks at them.
struct DynamicTutorialInitializerSeasons {
  static BlockInitializationList GetInitializationList() {
    return {InitializeSeasonPassScreen(), InitializeDailyTasks()};
  }

  static std::shared_ptr<BlockInitializationDescription> InitializeSeasonPassScreen();
  static std::shared_ptr<BlockInitializationDescription> InitializeDailyTasks();
};

// A free vehicle box in the shop, from the second collector level on.
struct DynamicTutorialInitializerVehicleBox {
  static BlockInitializationList GetInitializationList();

  static bool CanStartTutorial();
  static bool IsCollectionScreenReady();
  static void CompleteTutorial();
};

// Collecting the first portion of the offer that delivers Coin every day.
struct DynamicTutorialInitializerDailyVaziruru {
  static BlockInitializationList GetInitializationList();

  static bool CanStartTutorial();
  static bool IsScreenReady();
  static void CompleteTutorial();
};

}  // namespace zr
