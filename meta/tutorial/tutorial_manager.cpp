#include "meta/tutorial/tutorial_manager.h"

#include "meta/features/features_locker.h"
#include "meta/tutorial/tutorial_unlocker.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/rows.h"
#include "schema/types/tutorial.h"
#include "server/profile/profile.h"

namespace zr {

template struct Registered<TutorialManager>;

void TutorialManager::Init() {
  SingletonDontdestroy::Init();
  Upward<TutorialBlocks>::Offer(&WorldState<TutorialUnlocker>());
  FeaturesLocker::AnswerLowerLayers();
}

void TutorialManager::LateInit() {
  for (const EnumInfo::Member& feature : EnumOf<Feature>().Members())
    FeaturesLocker::UnlockNonPersistent(static_cast<Feature>(feature.value));
}

DynamicTutorialBlockType TutorialManager::CurrentBlockType() { return DynamicTutorialBlockType::None; }

bool TutorialManager::IsBlockComplete(DynamicTutorialBlockType type) {
  return type != DynamicTutorialBlockType::None;
}

bool TutorialManager::IsBlockSkipped(DynamicTutorialBlockType type) {
  auto progress =
      FindRow(Profile::Client().tutorialProgress, &schema::TTutorialBlockProgress::blockName, ToText(type));
  return progress && progress->isSkipped;
}

bool TutorialManager::IsTutorialBlokCompleted(std::string_view blockName) {
  return IsBlockComplete(
      ParseEnum<DynamicTutorialBlockType>(blockName).value_or(DynamicTutorialBlockType::None));
}

void TutorialManager::InitActiveBlocks() { LogInfo("TUTOR: InitInGameBlocks: "); }

void TutorialManager::StartBlock(DynamicTutorialBlockType type) {
  LogInfo("TUTOR: StartBlock ({0}: block not found (wrong type)", type);
}

void TutorialManager::SkipBlock(DynamicTutorialBlockType type) {
  LogInfo("TUTOR: SkipBlock ({0}: block not found (wrong type or block already complete/skipped?", type);
}

void TutorialManager::SkipCurrentBlock() {
  if (IsRunning()) SkipBlock(CurrentBlockType());
}

void TutorialManager::SkipAll() { SkipCurrentBlock(); }

}  // namespace zr
