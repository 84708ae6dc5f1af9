// The scripted steps on the league's screens and the trophy road.

#include "foundation/time/coroutine_starter.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/trophy_road.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/format.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/screens/profile/road/roadmap_reward.h"
#include "ui/tutorial/scripted/hints/tutorial_scene_components.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/menu/highlight_step.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

// These four need nothing beyond TutorialHighlightStep: hints in Prepare, completion when the
// object is switched off.
class TutorialStep4LeagueSelectTap : public NamedStep<TutorialStepName::Step4LeagueSelectTap> {};
class TutorialStep8OfflineLeagueReward : public NamedStep<TutorialStepName::Step8OfflineLeagueReward> {};
class TutorialStep8OfflineLeagueTapRace : public NamedStep<TutorialStepName::Step8OfflineLeagueTapRace> {};
class TutorialStep8OfflineLeagueRewardRace
    : public NamedStep<TutorialStepName::Step8OfflineLeagueRewardRace> {};

// Of its three parts only the last is shown.
class TutorialStep4Leagues : public NamedStep<TutorialStepName::Step4Leagues, TutorialDelayedTapStep> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    Show(ui);
    // Lowers all of the step's accents, so that only those which match the part below are lifted
    // afterwards.
    TutorialUIElementAccent::Return(StepName());
    // The id becomes "part3". Hints for "part1" and "part2" stay as they are, while hints without
    // an id react too.
    ShowTutorialHints(StepName(), Format("part{0}", subStepCount));
    ListenForTaps();
    ReportStart(subStepCount);
  }
  void UpdateTutorial(float) override {
    if (!HasSettledTap()) return;
    ReportEnd(subStepCount);
    SwitchOff();
  }
  // UpdateTutorial has already reported the end with its part number, so completion adds no second
  // report.
  void SendAnalyticsComplete() override {}

 private:
  static constexpr int subStepCount = 3;

  // Lowers only the accents. Unlike the base, it leaves the objects that the activators switched
  // as they are.
  void OnSwitchedOff() override {
    TutorialUIElementAccent::Return(StepName());
    CompleteBase();
  }
};

class TutorialStep4LeagueSelectInfo : public NamedStep<TutorialStepName::Step4LeagueSelectInfo> {
 public:
  void UpdateTutorial(float) override {
    // Ends the step as soon as HasReward(1) is false, which can be its first update.
    if (!LeagueManager::Instance()->GetLeagueSlotManager().HasReward(1)) SwitchOff();
  }
};

// Points the way to the trophy road, whose first milestone has a reward.
class TutorialStep7LeagueProgress : public NamedStep<TutorialStepName::Step7LeagueProgress> {
  using Self = TutorialStep7LeagueProgress;

 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    // Nothing is shown or subscribed yet, so completing the steps is enough and no SwitchOff is
    // needed.
    if (!TutorialProcessor::Utils::IsRoadmapRewardAvailable())
      return SkipTrophyRoad("roadmap reward not available");
    ReportStart();
    ScreenController& screens = ScreenController::Instance();
    if (screens.IsTop<LootboxOpeningScreen>()) {
      // During the lootbox opening only _ui is kept. OnElementEnable shows the highlight and hints
      // when a control announces this step's name.
      _ui = ui;
      TutorialElementNotification::onElementEnable.Add(this, &Self::OnElementEnable);
    } else {
      // Runs before Show, while _ui is empty. If the reward is already collected, SwitchOff then
      // skips OnSwitchedOff, which has nothing to take down.
      if (!Validate()) return;
      Show(ui);
      ShowHints();
    }
    screens.beforeScreenActivated.Add(this, &Self::BeforeScreenActivated);
  }

 private:
  void SkipTrophyRoad(std::string_view reason) {
    using enum TutorialStepName;
    SendDebug(reason);
    CompleteSteps({Step7LeagueProgress, Step7LeagueReward, Step7LeagueBack});
  }
  bool Validate() {
    // Looks at the first milestone only, so the trophy road must not be empty.
    if (!TrophyRoad::IsRewardCollected(*RemotePrefabsManager::Prefabs().trophyRoad->front())) return true;
    SkipTrophyRoad("roadmap reward already collected");
    // When OnElementEnable led here, _ui is already kept, so this runs OnSwitchedOff, which drops
    // both subscriptions.
    SwitchOff();
    return false;
  }
  void OnElementEnable(TutorialStepName step) {
    if (step != StepName() || !Validate()) return;
    Show(_ui);
    ShowHints();
    // One showing is enough. If the control is enabled again later, the hints aren't shown anew.
    TutorialElementNotification::onElementEnable.Remove(this, &Self::OnElementEnable);
  }
  void BeforeScreenActivated(Ref<BaseScreen> screen) {
    // The profile screen is where the hints lead, so the step ends just before it is activated.
    // Other screens don't matter here.
    if (dynamic_cast<ProfileScreen*>(screen.Get())) SwitchOff();
  }
  void OnSwitchedOff() override {
    // Both subscriptions are dropped whichever way Prepare went, so that a finished step doesn't
    // react to later controls or screens.
    TutorialElementNotification::onElementEnable.Remove(this, &Self::OnElementEnable);
    ScreenController::Instance().beforeScreenActivated.Remove(this, &Self::BeforeScreenActivated);
    TutorialHighlightStep::OnSwitchedOff();
  }
};

class TutorialStep7LeagueReward : public NamedStep<TutorialStepName::Step7LeagueReward> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    if (SkipWithoutReward()) return;
    // The previous step's hints may still be on, so they are returned before this step shows its
    // own.
    ReturnTutorialHints(TutorialStepName::Step7LeagueProgress);
    TutorialHighlightStep::Prepare(ui);
    RoadmapReward::onTakeReward.Add(this, &TutorialStep7LeagueReward::OnTakeReward);
  }
  void UpdateTutorial(float) override {
    // Catches a reward that becomes unavailable while the step waits. IsComplete keeps the skip
    // and its debug message from being repeated in each frame. The highlight then stays until the
    // object is switched off, when OnDisabled finds the step complete and takes it down.
    if (!IsComplete()) SkipWithoutReward();
  }
  // Leaving the screen doesn't end it.
  void OnDisabled() override {
    if (IsComplete()) TutorialHighlightStep::OnDisabled();
  }

 private:
  bool SkipWithoutReward() {
    if (TutorialProcessor::Utils::IsRoadmapRewardAvailable()) return false;
    SendDebug("roadmap reward not available");
    // Without a reward there is nothing to come back from, so the step for the way back is
    // completed as well.
    CompleteSteps({StepName(), TutorialStepName::Step7LeagueBack});
    return true;
  }
  void OnTakeReward() {
    RoadmapReward::onTakeReward.Remove(this, &TutorialStep7LeagueReward::OnTakeReward);
    // Calls the base directly, because this class's own OnDisabled ignores the call while the step
    // is incomplete.
    TutorialHighlightStep::OnDisabled();
  }
};

// Shows its hints a second after the reward's items have flown home.
class TutorialStep7LeagueBack : public NamedStep<TutorialStepName::Step7LeagueBack> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    ReportStart();
    Show(ui);
    ItemMovementLauncher::onAllItemsReachDestination.Add(this, &TutorialStep7LeagueBack::OnItemsArrived);
  }

 private:
  void OnItemsArrived(const std::string&, int) {
    // Only the first arrival counts. Items that land later don't start another delay.
    ItemMovementLauncher::onAllItemsReachDestination.Remove(this, &TutorialStep7LeagueBack::OnItemsArrived);
    CoroutineStarter::InvokeAfterDelay(this, 1, [this] {
      // The player may leave within that second. OnDisabled has then emptied _ui and returned the
      // hints, and showing them now would leave them on.
      if (_ui) ShowHints();
    });
  }
};

template struct Registered<TutorialStep4Leagues>;
template struct Registered<TutorialStep4LeagueSelectInfo>;
template struct Registered<TutorialStep4LeagueSelectTap>;
template struct Registered<TutorialStep7LeagueProgress>;
template struct Registered<TutorialStep7LeagueReward>;
template struct Registered<TutorialStep7LeagueBack>;
template struct Registered<TutorialStep8OfflineLeagueReward>;
template struct Registered<TutorialStep8OfflineLeagueTapRace>;
template struct Registered<TutorialStep8OfflineLeagueRewardRace>;

}  // namespace zr
