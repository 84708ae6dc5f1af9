#include "foundation/containers/lists.h"
#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/trophy_road.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "race/upward/looks/start_cameras.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/boxes/slots/lootbox_scene_screen.h"
#include "ui/screens/league_results/reward/league_reward_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/screens/profile/road/roadmap.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/unlock/unlock_screen.h"
#include "ui/tutorial/items/tutorial_trigger.h"
#include "ui/tutorial/lessons/lesson_builder.h"
#include "ui/tutorial/lessons/lessons.h"
#include "ui/tutorial/steps/race_steps.h"

namespace zr {
namespace {

using LeagueLesson = DynamicTutorialInitializerLeagues;

void BeginLeagueLesson() { LeagueManager::Instance()->SetTutorial(true); }

// The lesson has a race of its own, but a page that was open before it shows the one that all players have.
void ShowRaceOfLesson() {
  if (LeagueModeScreen::IsActive()) ScreenController::Instance().GetScreen<LeagueModeScreen>()->Repaint();
}

bool IsLeagueRaceOver() { return Race::Instance() && PlayerContext::Player().isRaceEnded; }

// A lesson that was broken off on its reward doesn't go on in a later race, once it has been concluded.
bool HasPlayerFinishedAs(bool mvp) {
  return FeaturesLocker::IsNewUnlock(Feature::Leagues) && IsLeagueRaceOver() &&
         LeagueLesson::PlayerIsMvp() == mvp;
}

// Its race pays once, and earlier versions ended the tutorial before it.
bool MayRaceOfLessonCome() {
  return !TutorialProcessor::Utils::IsTutorialBoxClaimed() && !Tutorial().IsTutorialComplete();
}

bool HasWonLittleGateTime() {
  constexpr float enough = 5;  // seconds
  return float(RaceStats::GetValueByAllCars(PlayerContext::PlayerId(), RaceStatsType::GateTime)) / 100 <
         enough;
}

void AddWayToLeagueRace(LessonBuilder& lesson) {
  // Whoever comes to the leagues by himself, or from their announcement, needs no way from the garage. Whoever has put
  // them off is shown that way after the next race. The lesson's race is for one, so it waits while he has a party.
  lesson.Add<DynamicTutorialStepCatchTap>(
      "leagues_intro", {.canRun =
                            [] {
                              return Tutorial().EnableTutorial() &&
                                     FeaturesLocker::IsNewUnlock(Feature::Leagues) &&
                                     !TutorialProcessor::Utils::IsTutorialBoxClaimed() &&
                                     FriendGroup::Instance()->GetGroupSize() < 2 &&
                                     (LeagueModeScreen::IsActive() ||
                                      (DynamicTutorialHelper::IsGarageReady() && !UnlockScreen::WasPutOff()));
                            },
                        .canSkip = &TutorialProcessor::Utils::IsTutorialBoxClaimed,
                        .onActivate =
                            [endIfThere = lesson.CompleteWhen("leagues_intro", &LeagueModeScreen::IsActive)] {
                              BeginLeagueLesson();
                              ShowRaceOfLesson();
                              endIfThere();
                            }});
  lesson.Add<DynamicTutorialStepWaitScreenAndCatchTap<LeagueModeScreen>>("leagues_race_unlock");
  // When the lesson runs a second time, the card has no cover left and the first tap has entered already.
  lesson.Add<DynamicTutorialStepCatchTap>(
      "leagues_tap_on_racecard",
      {.canRun = [] { return !LeagueScreenV4::InStack(); }, .canSkip = &LeagueScreenV4::InStack});
  lesson.Add<DynamicTutorialStepWaitScreenAndCatchTap<LeagueScreenV4>>("leagues_goto_race");
}

// A race that ends before a pause was reached skips it, or the lesson would wait for it for good.
void AddPausesInLeagueRace(LessonBuilder& lesson) {
  using Pause = DynamicTutorialStepRacePauseAndCatchTap;
  constexpr float fade = 1, uiDelay = 1, gateHintTime = 10;  // seconds
  const auto isCountdown = [] {
    return TutorialProcessor::Utils::IsFirstLeagueRace() && Upward<StartCameras>::Get().IsCountdownCamera();
  };
  const auto isAt = [](const char* uid) { return LeagueLesson::IsTriggered(uid) && !IsLeagueRaceOver(); };
  lesson.Add<Pause>("leagues_teamplayer", {.canRun = isCountdown}, fade, uiDelay, Pause::never);
  for (const char* uid : {"leagues_gate1", "leagues_gate2"})
    lesson.Add<Pause>(uid, {.canRun = std::bind_front(isAt, uid), .canSkip = &IsLeagueRaceOver}, fade,
                      uiDelay, gateHintTime);
  lesson.Add<Pause>("leagues_gate_again",
                    {.canRun = [isAt] { return isAt("leagues_gate_again") && HasWonLittleGateTime(); },
                     .canSkip = [isAt] { return isAt("leagues_gate_again") || IsLeagueRaceOver(); }},
                    fade, uiDelay, Pause::never);
}

// Exactly one of the two is shown, or none once the race's scene has been left.
void AddLeagueRewards(LessonBuilder& lesson) {
  const auto isRewardForMvp = [] {
    return DynamicTutorialHelper::IsScreenReady<LeaguesRewardScreen_V2>() && LeagueLesson::PlayerIsMvp();
  };
  const auto hasLeftRace = [] { return !Race::Instance(); };  // perhaps without the tap
  lesson.AddReturnStep<DynamicTutorialStepWaitScreenAndCatchTap<LeaguesRewardScreen_V2>>(
      "leagues_race_reward", {.canRun = [] { return HasPlayerFinishedAs(false); },
                              .canSkip = [isRewardForMvp] { return !Race::Instance() || isRewardForMvp(); },
                              .onUpdate = lesson.CompleteWhen("leagues_race_reward", hasLeftRace)});
  // It points into the reward screen, so it waits for that also when the lesson resumes here.
  lesson.AddReturnStep<DynamicTutorialStepWaitScreenAndCatchTap<LeaguesRewardScreen_V2>>(
      "league_race_reward_mvp", {.canRun = [] { return HasPlayerFinishedAs(true); },
                                 .canSkip = [] { return !Race::Instance() || HasPlayerFinishedAs(false); },
                                 .onUpdate = lesson.CompleteWhen("league_race_reward_mvp", hasLeftRace)});
}

LessonBuilder::Description DescribeLeagueRace() {
  LessonBuilder lesson(DynamicTutorialBlockType::Leagues);
  AddWayToLeagueRace(lesson);
  AddPausesInLeagueRace(lesson);
  AddLeagueRewards(lesson);
  return lesson.Finish<DynamicTutorialBlockLinearWithCheckPoint>(&LeagueLesson::OnCompleteLeagueTutorial);
}

LessonBuilder::Description DescribeLeagueBox() {
  const auto hasBox = [] {
    return FeaturesLocker::IsUnlocked(Feature::LeagueBox) &&
           TutorialProcessor::Utils::IsTutorialBoxAvailable();
  };
  const auto isBoxOpened = [] {
    const auto* opening = dynamic_cast<LootboxOpeningScreen*>(ScreenController::Instance().Top().Get());
    return opening && opening->IsBoxOpened();
  };
  LessonBuilder lesson(DynamicTutorialBlockType::LeaguesBox);
  lesson.AddReturnStep<DynamicTutorialStepWaitGarageAndCatchTap>(
      "leagues_lootbox_button", {.canRun = hasBox, .onActivate = &BeginLeagueLesson});
  // Only one box unlocks at a time. While another does, this one has no timer to start, but can be opened.
  const auto endIfUnlocking = lesson.CompleteWhen("leagues_lootbox_unlock", [] {
    return LeagueLesson::LootboxInProgressOrReadyToLoot() ||
           LootboxStatus::HasLootboxWithState(LootboxStatus::State::InProgress);
  });
  lesson.Add<DynamicTutorialStepWaitScreenAndCatchTap<LootboxSceneScreen>>(
      "leagues_lootbox_unlock", {.onActivate = endIfUnlocking, .onUpdate = endIfUnlocking});
  // Too quick a tap does nothing, so the finger stays until the box opens.
  const auto endIfOpening =
      lesson.CompleteWhen("leagues_lootbox_openfree", [] { return !LootboxSceneScreen::HasControls(); });
  lesson.Add<DynamicTutorialStepWithPopup>("leagues_lootbox_openfree",
                                           {.onActivate = endIfOpening, .onUpdate = endIfOpening});
  // A player who is back in the garage has left a box that didn't open. Waiting for it would hold up all other lessons.
  lesson.Add<DynamicTutorialStepCatchTap>("leagues_lootbox_complete",
                                          {.canRun = isBoxOpened,
                                           .canSkip = &DynamicTutorialHelper::IsGarageReady,
                                           .onComplete = &LootboxSceneScreen::Hide});
  return lesson.Finish(&LeagueLesson::OnCompleteBoxBlock);
}

LessonBuilder::Description DescribeTrophyRoad() {
  LessonBuilder lesson(DynamicTutorialBlockType::LeaguesTrophies);
  const auto hasReward = [] {
    return Tutorial().EnableTutorial() && LeagueLesson::IsOver() && Roadmap::CanCollectTutorialReward();
  };
  const auto endWithoutReward = [&block = lesson.Block()] {
    if (Roadmap::CanCollectTutorialReward()) return;
    block.GetStep("leagues_trophyroad_reward")->Complete(true);
    block.block->Complete(true);
  };
  lesson.AddReturnStep<DynamicTutorialStepWaitGarageAndCatchTap>(
      "leagues_tap_trophies", {.canRun = hasReward, .onActivate = &BeginLeagueLesson});
  lesson.Add<DynamicTutorialStepWaitScreenAndWaitForFinisher<ProfileScreen>>(
      "leagues_trophyroad_reward", {.canRun = hasReward,
                                    .canSkip = [] { return !Roadmap::CanCollectTutorialReward(); },
                                    .onUpdate = endWithoutReward});
  lesson.Add<DynamicTutorialStepCatchScreenChange>("leagues_trophyroad_goback");
  return lesson.Finish(&LeagueLesson::OnCompleteTrophiesBlock);
}

}  // namespace

BlockInitializationList LeagueLesson::GetInitializationList() {
  return {DescribeLeagueRace(), DescribeLeagueBox(), DescribeTrophyRoad()};
}

bool LeagueLesson::IsOver() {
  return FeaturesLocker::IsUnlocked(Feature::Leagues) && !FeaturesLocker::IsNewUnlock(Feature::Leagues);
}

bool LeagueLesson::IsTriggered(std::string_view uid) {
  return TutorialProcessor::Utils::IsFirstLeagueRace() &&
         DynamicTutorialTrigger::IsTriggered(DynamicTutorialBlockType::Leagues, uid);
}

bool LeagueLesson::LootboxInProgressOrReadyToLoot() {
  const LootboxStatus::State state = LootboxStatus::StatusFor(0).state;
  return state == LootboxStatus::State::InProgress || state == LootboxStatus::State::ReadyToLoot;
}

bool LeagueLesson::PlayerIsMvp() {
  constexpr int playersTeam = 1;
  const TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  const auto ranking = lineUp.PopulateListForCurrentRace(lineUp.GetTeam(playersTeam), true);
  return !ranking.empty() && ranking.front().isPlayer;
}

bool LeagueLesson::IsFirstMilestoneClaimed() {
  const auto milestone = At(*RemotePrefabsManager::Prefabs().trophyRoad, 0);
  return milestone && TrophyRoad::IsRewardCollected(*milestone);
}

void LeagueLesson::ConcludeOutsideRace() {
  if (LoadingSceneManager::loadingRace) return;
  const bool isOver = FeaturesLocker::IsNewUnlock(Feature::Leagues) && !MayRaceOfLessonCome();
  if (isOver || LeagueManager::Instance()->IsTutorial()) OnCompleteLeagueTutorial();
}

void LeagueLesson::OnCompleteLeagueTutorial() {
  const bool isBrokenOff = !TutorialManager::IsBlockComplete(DynamicTutorialBlockType::Leagues);
  if (isBrokenOff && LoadingSceneManager::loadingRace) return;  // the race goes on, up to its reward
  LeagueManager::Instance()->SetTutorial(false);
  if (isBrokenOff && MayRaceOfLessonCome()) return;  // the lesson comes again
  FeaturesLocker::ClearNewUnlock(Feature::Leagues);
  FeaturesLocker::Unlock(Feature::DailyTasks);
  if (!Tutorial().IsTutorialComplete())  // the race has won one
    AutomaticPopups::TakeTurn(ToText(DynamicTutorialBlockType::LeaguesBox));
}

void LeagueLesson::OnCompleteBoxBlock() { LeagueManager::Instance()->SetTutorial(false); }

void LeagueLesson::OnCompleteTrophiesBlock() {
  LeagueManager::Instance()->SetTutorial(false);
  if (!TutorialManager::IsBlockComplete(DynamicTutorialBlockType::LeaguesTrophies)) return;  // it comes again
  if (const Ref<TutorialProcessor> processor = TutorialProcessor::Instance()) processor->CompleteTutorial();
}

}  // namespace zr
