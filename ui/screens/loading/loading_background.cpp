/*
 * Picks the icon id for the picture behind the loading screen, fetches that icon and a multiplayer
 * race's car icons ahead of time, and turns the loading indicators. The id depends on the race
 * held by RaceEndController and on the scene held by LoadingSceneManager, so both must be set
 * before an id is asked for. The indicators keep their angle and their frozen flag in world state,
 * so freezing one freezes them all.
 */
#include "ui/screens/loading/loading_background.h"

#include <algorithm>
#include <cmath>

#include "foundation/scenes/loading_scene_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "ui/framework/loading/icon_manager.h"

namespace zr {

template struct Registered<LoadingScreenBackground>;

bool LoadingScreenBackground::IsLoadingEventOrDailyChallengeRace() {
  const schema::TRaceMode mode = RaceEndController::CurrentMode();
  return LoadingSceneManager::loadingRace && RaceEndController::TargetRaceEvent() &&
         (mode == schema::TRaceMode::Event || mode == schema::TRaceMode::DailyChallenge);
}

LoadingScreenBackground::BackgroundType LoadingScreenBackground::LoadingBackgroundType() {
  return IsLoadingEventOrDailyChallengeRace() ? BackgroundType::EventOrDailyChallenge
                                              : BackgroundType::Common;
}

bool LoadingScreenBackground::CheckIfSceneHaveCustomBackground(SceneName scene) {
  constexpr SceneName scenesWithCustomBackgrounds[] = {SceneName::NY_BIG, SceneName::LONDON_test,
                                                       SceneName::TOKYO, SceneName::Beijing};
  return std::ranges::count(scenesWithCustomBackgrounds, scene) > 0;
}

std::string LoadingScreenBackground::GetCustomLoadingScreenBackgroundId() {
  // Needs a target race. GetBackgroundId comes here only after IsLoadingEventOrDailyChallengeRace
  // has found one.
  const std::string& own = RaceEndController::TargetRaceEvent()->loadingScreenName;
  const SceneName scene = LoadingSceneManager::LoadingScene();
  // The race's own picture wins over the scene's. A race in TOKYO without a picture gets that
  // scene's name, while one in an unlisted scene gets the empty string.
  return own.empty() && CheckIfSceneHaveCustomBackground(scene) ? GetName(scene) : own;
}

std::string LoadingScreenBackground::GetCommonBackgroundId() {
  return SeasonsManager::IsSeasonsArtUsed() ? seasonsCommonBackgroundId : commonBackgroundId;
}

std::string LoadingScreenBackground::GetBackgroundId() {
  return IsCommonBackgroundImageUsed() ? GetCommonBackgroundId() : GetCustomLoadingScreenBackgroundId();
}

Routine LoadingScreenBackground::LoadBackground() {
  // The callback ignores the icon, because the wait is only for the loading; the screen later asks
  // for the same id through GetLoadingBack.
  co_await IconManager::GetLoadingBackAsync(GetBackgroundId(), [](const Icon&) {});
  if (!LoadingSceneManager::loadingRace || !RaceEndController::IsMultiplayer()) co_return;
  // Copied, since the line-up may change meanwhile. Each frame paints one car that isn't kept.
  for (const auto& racer : TeamCompetitionManager::Team(TeamCompetitionManager::Instance()->Players())) {
    IconManager::GetCarIcon(ToText(racer->carBaseId), true);
    co_await NextFrame();
  }
}

// --- indicator ---

namespace {

struct IndicatorState {
  bool freezeRotation = false;
  float angle = 0;  // degrees, from 0 down to -360
};

}  // namespace

void LoadingIndicator::Describe(FieldTable& table) {
  table.Field("degreesPerSecond", &LoadingIndicator::_degreesPerSecond);
}
template struct Registered<LoadingIndicator>;

bool LoadingIndicator::FreezeRotation() { return WorldState<IndicatorState>().freezeRotation; }

void LoadingIndicator::SetFreezeRotation(bool freeze) {
  WorldState<IndicatorState>().freezeRotation = freeze;
}

void LoadingIndicator::OnEnabled() {
  // The flag is shared and DestroyAfterFreezingIndicator leaves it set, so without this the next
  // loading screen's indicator would stand still.
  SetFreezeRotation(false);
  DoRotation();
}

void LoadingIndicator::OnFrame() {
  // A race waits behind the loading screen while its own time stands still.
  float& angle = WorldState<IndicatorState>().angle;
  // fmod keeps the sign of its first operand, so the angle never grows without bound: -350 less 20
  // is -370, which becomes -10.
  if (!FreezeRotation()) angle = std::fmod(angle - _degreesPerSecond * Time::RealDelta(), 360.0f);
  DoRotation();
}

void LoadingIndicator::DoRotation() {
  Object().SetLocalRotation(Quat::Euler(0, 0, WorldState<IndicatorState>().angle));
}

}  // namespace zr
