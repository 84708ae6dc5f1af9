#pragma once

#include <string_view>

#include "foundation/startup/singletons.h"
#include "meta/tutorial/tutorial_block_type.h"

namespace zr {

// The block tutorial, which teaches one feature at a time and unlocks it on the way. Other features ask it whether a
// lesson is running, to hold their popups back, and whether one is over.
//
// The game has no lessons yet. So none runs, every one counts as complete, and all features are unlocked for the run.
class TutorialManager : public SingletonDontdestroy<TutorialManager> {
 public:
  static bool IsRunning() { return CurrentBlockType() != DynamicTutorialBlockType::None; }
  static DynamicTutorialBlockType CurrentBlockType();  // None between lessons

  static bool IsBlockComplete(DynamicTutorialBlockType type);  // or skipped
  static bool IsBlockSkipped(DynamicTutorialBlockType type);
  // False for anything but a block's exact name.
  static bool IsTutorialBlokCompleted(std::string_view blockName);
  static bool IsCampaignBlockComplete() { return IsBlockComplete(DynamicTutorialBlockType::CampaignSimple); }
  static bool IsCarUpgradeBlockCompleted() {
    return IsBlockComplete(DynamicTutorialBlockType::CarUpgradeOnCampaignRaceInfoPopup);
  }
  static bool IsCanLaunchCampaignTutorial() { return !IsCampaignBlockComplete(); }

  static void InitActiveBlocks();  // ends the running lesson and lists those that are still to come
  static void StartBlock(DynamicTutorialBlockType type);
  static void SkipBlock(DynamicTutorialBlockType type);
  static void SkipCurrentBlock();
  static void SkipAll();

  void Init() override;
  void LateInit() override;  // runs again after the account was erased
};

}  // namespace zr
