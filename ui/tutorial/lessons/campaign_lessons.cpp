/*
 * Describes three campaign lessons: the first race, the call for a car of the required class, and
 * the minigame during a race. Each is built as a list of steps with conditions and handlers, which
 * run long after the description is finished. They therefore look up the screens, the popup and
 * the race anew at every call.
 */
#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "schema/types/campaign.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/tutorial/items/generic_items.h"
#include "ui/tutorial/lessons/lesson_builder.h"
#include "ui/tutorial/lessons/lessons.h"
#include "ui/tutorial/steps/race_steps.h"

namespace zr {
namespace {

// The lesson goes on only in the first tier.
void CheckOpenedTier(BlockInitializationDescription& lesson) {
  const int tier = CampaignMainScreen::CurrentTierOpened();
  // Nothing is decided while no tier is open or the screen is still repainting. The tier is tested
  // first, so the screen is only asked once a tier has been opened.
  if (tier < 0 || ScreenController::Instance().GetScreen<CampaignMainScreen>()->IsRepaint()) return;
  lesson.GetStep("campaign_chapter_unfold")->Complete(tier == 0);
  // With tier 0 the step completes with true and the block goes on. With tier 2, say, the step and
  // then the whole block complete with false.
  if (tier > 0) lesson.block->Complete(false);
}

// Also true while the popup is closed, or doesn't know its car yet.
bool IsShownRaceAvailable() {
  if (!CampaignRaceInfoPopUp::InStack()) return true;
  const auto popup = ScreenController::Instance().GetScreen<CampaignRaceInfoPopUp>();
  return popup->IsRepaint() || !CampaignRaceInfoPopUp::IsActive() || popup->IsRaceAvailable();
}

void FillInRequiredClass() {
  const auto text = DynamicTutorialStepSpecification::GetTutorialUIItem<DynamicTutorialUITextItem>(
      DynamicTutorialBlockType::CampaignRequiredClass, "campaign_required_class");
  // The item's text is at first the key of a pattern and is overwritten by the finished sentence.
  // A second call would take that sentence for a key, so this must run only once per text.
  text->SetText(Format(Localize(text->Text()), CampaignRaceInfoPopUp::SelectedCampaignChapter()->Class()));
}

LessonBuilder::Description DescribeFirstRace() {
  LessonBuilder lesson(DynamicTutorialBlockType::CampaignSimple);
  lesson.AddReturnStep<DynamicTutorialStepSilent>(
      "campaign_first_car",
      {.canRun = &DynamicTutorialHelper::IsGarageReady, .onActivate = [] {
         Profile::Instance()->Fleets().CurrentFleet().SelectCurrentModel(schema::CarModel::Slugward);
       }});
  lesson.Add<DynamicTutorialStepCatchTap>("campaign_intro");
  // The handler keeps a reference to the block and uses it after this function has returned, so it
  // relies on the block outliving the builder.
  lesson.Add<DynamicTutorialStepWaitScreenAndCatchTap<CampaignMainScreen>>(
      "campaign_chapter_unfold", {.canComplete = &DynamicTutorialInitializerCampaign::IsCampaignFresh,
                                  .onUpdate = [&block = lesson.Block()] { CheckOpenedTier(block); }});
  lesson.Add<DynamicTutorialStepCatchScreenChange>("campaign_chapter_select");
  lesson.Add<DynamicTutorialStepCatchScreenChange>("campaign_map");
  lesson.Add<DynamicTutorialStepSilent>(
      "campaign_popup_info",
      {.canRun = [] { return DynamicTutorialHelper::IsScreenReady<CampaignRaceInfoPopUp>(); }});
  // The race is marked as a tutorial when the step begins, before the player can start it. The
  // step completes once a race is loading.
  lesson.Add<DynamicTutorialStepCatchScreenChange>(
      "campaign_popup_race",
      {.canComplete = &IsShownRaceAvailable,
       .onActivate = [] { RaceEndController::GetAdditionalRaceSettings().isTutorial = true; },
       .onUpdate =
           lesson.CompleteWhen("campaign_popup_race", [] { return LoadingSceneManager::loadingRace; })});
  return lesson.Finish();
}

LessonBuilder::Description DescribeRequiredClass() {
  // The player is about to be sent for another car, so the screens this takes are opened as the
  // step begins.
  const auto unlockCarScreens = [] {
    FeaturesLocker::Unlock(Feature::CarListScreen);
    FeaturesLocker::Unlock(Feature::CarUpgradeScreen);
  };
  // The flag lives in the closure and is set before the text is filled in. The step can thus call
  // this at every update, and only the first call has an effect.
  const auto fillInOnce = [isTextSetup = false]() mutable {
    if (!std::exchange(isTextSetup, true)) FillInRequiredClass();
  };
  LessonBuilder lesson(DynamicTutorialBlockType::CampaignRequiredClass);
  lesson.AddReturnStep<DynamicTutorialStepWaitScreenAndCatchTap<CampaignRaceInfoPopUp>>(
      "campaign_required_class", {.canRun = [] { return !IsShownRaceAvailable(); },
                                  .onActivate = unlockCarScreens,
                                  .onUpdate = fillInOnce});
  lesson.Add<DynamicTutorialStepCatchScreenChange>("campaign_select_car");
  return lesson.Finish();
}

LessonBuilder::Description DescribeRpmMinigame() {
  LessonBuilder lesson(DynamicTutorialBlockType::CampaignRaceRpmMinigame);
  // Outside a race there is no instance, so that is tested before the kind of race.
  lesson.AddReturnStep<DynamicTutorialStepRpmMinigame>(
      "campaign_rpmminigame", {.canRun = [] { return Race::Instance() && Race::IsCampaign(); }});
  return lesson.Finish();
}

}  // namespace

BlockInitializationList DynamicTutorialInitializerCampaign::GetInitializationList() {
  return {DescribeFirstRace(), DescribeRequiredClass(), DescribeRpmMinigame()};
}

// One reached goal in any race is enough to make this false. A player without entries counts as
// fresh, and so does one whose races are listed with no goal reached.
bool DynamicTutorialInitializerCampaign::IsCampaignFresh() {
  return std::ranges::none_of(*CampaignManager::CampaignProgress().racesProgress, [](const auto& entry) {
    const schema::TCampaignRaceProgress& race = *entry.second;
    return *race.oneStarGoalReached || *race.twoStarsGoalReached || *race.threeStarsGoalReached ||
           *race.tricksGoalReached || *race.hiddenGoalReached;
  });
}

}  // namespace zr
