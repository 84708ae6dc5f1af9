/*
 * Builds one tutorial block that leads from the campaign or the garage to the collections screen
 * and through what can be claimed there. The steps come in a line: the way in, the car section,
 * then skins, achievements and collector levels, which run only if the car claim was skipped.
 * Within a section one claim condition decides whether the steps run or are skipped, and neither
 * happens until the screen is ready and no claim is in progress. Conditions and hooks are only
 * stored while the lesson is built; they are evaluated later, as the steps come up.
 */
#include "meta/collections/collections_manager.h"
#include "meta/features/features_locker.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "server/cars/car_info.h"
#include "ui/screens/campaign/chapter/campaign_chapter_screen.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/rewards/receiving_rewards_popup.h"
#include "ui/tutorial/items/list_items.h"
#include "ui/tutorial/lessons/lesson_builder.h"
#include "ui/tutorial/lessons/lessons.h"

namespace zr {
namespace {

using CollectionsLesson = DynamicTutorialInitializerCollections;
using SectionCondition = std::function<bool()>;

LessonBuilder::Behaviour::Action LogCollectionsStep(std::string uid) {
  return [uid = std::move(uid)] {
    LogInfo("TUTOR_DEBUG: DynamicTutorialInitializerCollections -> {0} -> On Complete!", uid);
  };
}

// A step that runs while its section has something to claim, and is skipped otherwise.
LessonBuilder::Behaviour CreateTabSpecification(const std::string& uid, const SectionCondition& stepCanRun,
                                                std::function<void()> onNonSkipActivate = {}) {
  // Together with canSkip this gives three outcomes. On a ready, idle screen the step runs if
  // there is something to claim and is skipped if not; on a screen that isn't ready, or is still
  // claiming, neither holds and the step waits. Testing only stepCanRun in canSkip would skip a
  // section while the screen is still loading.
  const auto canRun = [stepCanRun] {
    return CollectionsLesson::CollectionsScreenStepCanBeStarted() && stepCanRun();
  };
  return {
      .canRun = canRun,
      .canSkip =
          [stepCanRun] { return CollectionsLesson::CollectionsScreenStepCanBeStarted() && !stepCanRun(); },
      .onComplete = LogCollectionsStep(uid),
      .onActivate =
          [canRun, onNonSkipActivate = std::move(onNonSkipActivate)] {
            // The condition is asked again, so that a hook which opens a tab does nothing when the
            // section has nothing to claim.
            if (onNonSkipActivate && canRun()) onNonSkipActivate();
          }};
}

// A step that shows what a claim has brought, unless the claim was skipped.
LessonBuilder::Behaviour CreateTabClaimedHighlightedSpecification(const std::string& uid,
                                                                  const DynamicTutorialStepAbstract& claim) {
  // The two conditions are exact opposites, so one of them holds at any time. The step is captured
  // by reference because its state is read long after this call; it has to live as long as the
  // block does.
  return {.canRun = [&claim] { return !claim.IsSkipped(); },
          .canSkip = [&claim] { return claim.IsSkipped(); },
          .onComplete = LogCollectionsStep(uid)};
}

// The tap is the default; a section passes DynamicTutorialStepSilent instead where no tap is to be
// caught.
template <class Step = DynamicTutorialStepCatchTap>
void AddTabTap(LessonBuilder& lesson, const std::string& uid, const SectionCondition& canClaim,
               std::function<void()> onNonSkipActivate = {}) {
  lesson.Add<Step>(uid, CreateTabSpecification(uid, canClaim, std::move(onNonSkipActivate)));
}

// Ends with a change of screen, or as soon as the section has nothing left to claim.
const DynamicTutorialStepAbstract& AddClaim(LessonBuilder& lesson, const std::string& uid,
                                            const SectionCondition& canClaim) {
  LessonBuilder::Behaviour behaviour = CreateTabSpecification(uid, canClaim);
  // Checked every frame, since a claim that leaves the player on the same screen would otherwise
  // never end the step.
  behaviour.onUpdate = lesson.CompleteWhen(uid, std::not_fn(canClaim));
  return lesson.Add<DynamicTutorialStepCatchScreenChange>(uid, std::move(behaviour));
}

template <class Step>
void AddBonus(LessonBuilder& lesson, const std::string& uid, const DynamicTutorialStepAbstract& claim) {
  lesson.Add<Step>(uid, CreateTabClaimedHighlightedSpecification(uid, claim));
}

void AddWayToCollections(LessonBuilder& lesson) {
  // The flag set here is cleared in OnCompleteTutorial, which also runs after a failure or a skip,
  // so it doesn't outlast the lesson.
  lesson.AddReturnStep<DynamicTutorialStepSilent>(
      "can_start_collection", {.canRun = &CollectionsLesson::TutorialCanBeStarted,
                               .onComplete = LogCollectionsStep("can_start_collection"),
                               .onActivate = [] { CollectionsMainScreen::SetIsTutorial(true); }});
  // The same start condition is asked again, because the player may have left the campaign or
  // garage since the step before. The lasting unlock follows only in OnCompleteTutorial.
  lesson.Add<DynamicTutorialStepCatchScreenChangeTo<CollectionsMainScreen>>(
      "collection_go_topinfo",
      {.canRun = &CollectionsLesson::TutorialCanBeStarted,
       .onComplete = LogCollectionsStep("collection_go_topinfo"),
       .onActivate = [] { FeaturesLocker::UnlockNonPersistent(Feature::Collections); }});
  // The comic waits behind the screen's question mark.
  lesson.Add<DynamicTutorialStepSilent>("collection_comics",
                                        {.canRun = &CollectionsLesson::CollectionsScreenStepCanBeStarted,
                                         .onComplete = LogCollectionsStep("collection_comics")});
}

// Returns the claim step, not the bonus step, because whether the claim was skipped tells the
// caller if the other sections are due.
const DynamicTutorialStepAbstract& AddVehicleSection(LessonBuilder& lesson) {
  const SectionCondition canClaim = &CollectionsLesson::CanClaimVechicleTabCard;
  AddTabTap<DynamicTutorialStepSilent>(lesson, "collection_go_vehicle_tab", canClaim,
                                       [] { CollectionsMainScreen::Open(CollectorScreenTabs::ZR, {}); });
  AddTabTap<DynamicTutorialStepSilent>(lesson, "collection_vehicle_tab", canClaim);
  const auto& claim = AddClaim(lesson, "collection_vehicle_content_highlighted", canClaim);
  AddBonus<DynamicTutorialStepWaitScreenAndCatchTap<ReceivingRewardsPopup>>(
      lesson, "collection_vehicle_bonus_received", claim);
  return claim;
}

// Once a car has been claimed, isDue is false, so canClaim is false and the two tab steps and the
// claim are skipped. The bonus then follows the skipped claim. Without isDue in the condition, a
// player with both a car and a skin to claim would be led through both sections.
void AddSkinSection(LessonBuilder& lesson, const SectionCondition& isDue) {
  const SectionCondition canClaim = [isDue] { return isDue() && CollectionsLesson::CanClaimSkinTabCard(); };
  AddTabTap(lesson, "collection_go_skin_tab", canClaim);
  AddTabTap(lesson, "collection_skin_tab", canClaim);
  const auto& claim = AddClaim(lesson, "collection_skin_content_highlighted", canClaim);
  AddBonus<DynamicTutorialStepCatchScreenChangeTo<ReceivingRewardsPopup>>(
      lesson, "collection_skin_bonus_received", claim);
}

void AddAchievementSection(LessonBuilder& lesson, const SectionCondition& isDue) {
  const SectionCondition canClaim = [isDue] {
    return isDue() && CollectionsLesson::CanClaimCommonAchievementTabCard();
  };
  AddTabTap(lesson, "collection_go_common_achievement_tab", canClaim);
  // The id is looked up when the step activates, not when the lesson is built, so it fits what is
  // claimable at that moment.
  AddTabTap(lesson, "collection_common_achievement_tab", canClaim, [] {
    CollectionsMainScreen::OpenAchievementTab(
        CollectionsManager::Instance().Achievements().GetFirstCommonAchievementIdToClaim());
  });
  const std::string uid = "collection_common_achievement_collect";
  // Keeps only a reference to the description, whose block is still null here and is set by
  // Finish. Everything that goes through it must therefore wait until the step activates.
  const auto completeOnCollect = [&block = lesson.Block(), uid] {
    const auto list =
        DynamicTutorialStepSpecification::GetTutorialUIItem<DynamicTutorialUICollectionsListItem>(
            block.block->Type(), uid);
    // The click handler holds its own reference to the step, so the step is still there when the
    // button is pressed. If the list is missing or its item can't be collected, no handler is
    // added and only a change of screen ends the step.
    const Ref<IDynamicTutorialStep> step = block.GetStep(uid);
    if (list && list->IsItemCanBeCollected())
      list->CollectButton()->onClick.Add(step.Get(), [step] { step->Complete(true); });
  };
  lesson.Add<DynamicTutorialStepCatchScreenChange>(uid,
                                                   CreateTabSpecification(uid, canClaim, completeOnCollect));
}

// Unlike cars and skins, a level has no bonus step, so the returned claim isn't needed.
void AddLevelSection(LessonBuilder& lesson, const SectionCondition& isDue) {
  const SectionCondition canClaim = [isDue] {
    return isDue() && CollectionsLesson::CanClaimProfileTabLevel();
  };
  AddTabTap(lesson, "collections_go_level_up", canClaim);
  AddTabTap(lesson, "collection_levelup", canClaim);
  AddClaim(lesson, "collection_levelup_collect", canClaim);
}

}  // namespace

// The car section must be added first, as the others read the outcome of its claim. Finish comes
// last because it makes the block from the steps added so far.
BlockInitializationList CollectionsLesson::GetInitializationList() {
  LessonBuilder lesson(DynamicTutorialBlockType::CollectionsUnlock);
  AddWayToCollections(lesson);
  // One piece shows how it works, and badges lead to the rest. The other sections are for who has no car to add.
  const DynamicTutorialStepAbstract& claim = AddVehicleSection(lesson);
  const SectionCondition hasNoCar = [&claim] { return claim.IsSkipped(); };
  AddSkinSection(lesson, hasNoCar);
  AddAchievementSection(lesson, hasNoCar);
  AddLevelSection(lesson, hasNoCar);
  return {lesson.Finish(&OnCompleteTutorial)};
}

bool CollectionsLesson::TutorialCanBeStarted() {
  return (DynamicTutorialHelper::IsScreenReady<CampaignChapterScreen>() ||
          DynamicTutorialHelper::IsScreenReady<GarageScreen>()) &&
         CanStartCollectionTutorial();
}

// One claimable thing of any kind is enough. With only a skin to claim, for example, the lesson
// starts, skips the car section and goes on to the skins.
bool CollectionsLesson::CanStartCollectionTutorial() {
  return FeaturesLocker::IsUnlocked(Feature::Collections) &&
         (CanClaimVechicleTabCard() || CanClaimSkinTabCard() || CanClaimProfileTabLevel() ||
          CanClaimCommonAchievementTabCard());
}

// What a running claim brings decides whether the next section has something to show.
bool CollectionsLesson::CollectionsScreenStepCanBeStarted() {
  // The order matters: the screen is fetched and dereferenced only once it is known to be ready.
  return DynamicTutorialHelper::IsScreenReady<CollectionsMainScreen>() &&
         !ScreenController::Instance().GetScreen<CollectionsMainScreen>()->IsClaimingReward();
}

// Looks at this one car model, so other claimable cars neither start the lesson nor run its car
// section.
bool CollectionsLesson::CanClaimVechicleTabCard() {
  return CollectionsManager::Instance().Cars().CanCarBeClaimed(schema::CarModel::Slugward);
}

// Skins are looked up by the car's base id, where the car check above takes the model itself.
bool CollectionsLesson::CanClaimSkinTabCard() {
  return CollectionsManager::Instance().Skins().CanCarBeClaimed(
      CarInfo::GetCarBaseId(schema::CarModel::Slugward));
}

bool CollectionsLesson::CanClaimProfileTabLevel() {
  return CollectionsManager::Instance().CollectorLevels().HasNextLevel();
}

bool CollectionsLesson::CanClaimCommonAchievementTabCard() {
  return CollectionsManager::Instance().Achievements().HasCommonAchievementToClaim();
}

// Also reached after a failure or a skip, so the feature ends up unlocked however the lesson went.
void CollectionsLesson::OnCompleteTutorial() {
  FeaturesLocker::Unlock(Feature::Collections);
  CollectionsMainScreen::SetIsTutorial(false);
}

}  // namespace zr
