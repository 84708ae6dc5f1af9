/*
 * Presents a race's outcome as a chain of callbacks. Showing the screen resets its parts, builds
 * the list of cars and starts the intro; then the cars are presented one by one, with
 * _selectedCarIndex as the place in the list. After the last car come the tasks, then either the
 * collect or the continue button. Taps don't break this chain: they set skip flags that shorten
 * the waits, and the same steps follow in the same order.
 */
#include "ui/screens/results/classic/classic_result_screen.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/race_stats_type.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "platform/core/enumeration.h"
#include "platform/core/time.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "sound/music_manager.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/button_effects.h"
#include "ui/screens/results/classic/car_deck.h"
#include "ui/screens/results/classic/leave_screens.h"
#include "ui/screens/results/classic/performance_bars.h"
#include "ui/screens/results/classic/result_animation.h"
#include "ui/screens/results/classic/result_tasks.h"

namespace zr {

namespace {

const std::vector<Profile::CarPtr>& CarsOfCurrentFleet() {
  return Profile::Instance()->Fleets().CurrentFleet().SelectedCars();
}

void OfferButton(Ref<Button> button, bool isOffered) {
  SetActiveSafe(button, isOffered);
  if (button) button->interactable = isOffered;
}

// Values already in the shared averages win. UIPerformanceController::Init scales its bars by them
// and takes 0 for a type without an entry.
void FillAverageRaceStats() {
  auto& averages = Profile::averageRaceStatsPerGame;
  if (!averages.empty()) return;
  averages[RaceStatsType::Coin] = 150;
  averages[RaceStatsType::Bonus] = 20;
  averages[RaceStatsType::Trophy] = 10;
  averages[RaceStatsType::AirTrick] = 6;
}

bool HasPlayerScoredAnything() {
  for (const EnumInfo::Member& type : EnumOf<RaceStatsType>().Members())
    if (RaceStats::GetValueByAllCars(PlayerContext::PlayerId(), RaceStatsType(type.value)) != 0) return true;
  return false;
}

}  // namespace

void ResultScreen::OnCreated() {
  _animator = Get<Animator>();
  _continueButton->onClick.Add(this, &ResultScreen::GotoGarage);
  _collectButton->onClick.Add(this, &ResultScreen::OnCollectButtonClick);
  _screenButton->onClick.Add(this, &ResultScreen::OnScreenClick);
}

void ResultScreen::OnShow() {
  MusicManager::SwitchBackToMainTheme(false);
  if (const Ref<CompetitionManager> competitions = CompetitionManager::Instance()) competitions->Deactivate();
  // Without a used car there is nothing to present, so this leaves before the tasks, bars and
  // intro are set up.
  if (PlayerContext::UsedCars().empty()) return GotoGarage();
  FillAverageRaceStats();
  _progressController->SetTasks();
  SetActiveSafe(std::vector{_fx, _buttonContainer}, false);
  _buttonCanvas->interactable = false;
  OfferButton(_continueButton, false);
  OfferButton(_collectButton, false);
  // The list must be complete before StartAnimation, whose callback presents the first car from
  // it. The averages likewise have to be in place before the bars' Init.
  SetCarShowOrder();
  _performanceController->Init(_carsToShow);
  _addCoins->interactable = false;
  _addCoins->Get<Animator>()->SetBool("Disabled", true);
  StartAnimation();
}

// The fleet, then whatever else the player has raced with.
void ResultScreen::SetCarShowOrder() {
  // With a fleet of A and B and used cars B and C, the order is A, B, C.
  _carsToShow.clear();
  _selectedCarIndex = 0;
  for (const Profile::CarPtr& car : CarsOfCurrentFleet()) AddOnce(_carsToShow, car->BaseId());
  for (const schema::CarBaseId car : PlayerContext::UsedCars()) AddOnce(_carsToShow, car);
}

schema::CarBaseId ResultScreen::GetCarName() const {
  return At(_carsToShow, _selectedCarIndex, schema::CarBaseId::None);
}

// --- the presentation ---

void ResultScreen::StartAnimation() {
  if (_animator) _animator->SetEnabled(false);
  _animatorMainFinish->StartDefaultAnimationOnEnable([this] { OnCompleteMainAnimation(); });
}

void ResultScreen::OnCompleteMainAnimation() {
  if (_animator) _animator->SetEnabled(false);
  PresentCar();
}

void ResultScreen::PresentCar() {
  _carDeckList->PlayNext(GetCarName(), [this] { OnCarDeckAnimationFinished(); });
  _performanceController->ResetProgress();  // the statistics are those of all cars, and must not add up
  // With three cars the index runs 0, 1, 2: after 0 and 1 the next car follows, and at 2 the test
  // 3 < 3 fails and the closing steps begin. The deck's own callback does nothing, so the bars
  // alone set the pace.
  _performanceController->SetProgress(GetCarName(), [this] {
    if (_selectedCarIndex + 1 < int(_carsToShow.size()))
      OnPerformanceAnimationFinished();
    else
      OnAllPerformanceAnimationFinished();
  });
}

void ResultScreen::OnPerformanceAnimationFinished() {
  ++_selectedCarIndex;
  // Ends a single tap's skip with the car it was made for. After a double tap the flag is true and
  // the next car is skipped too.
  _performanceController->SetSkipAnimation(_skipAllAnimation);
  PresentCar();
}

void ResultScreen::OnAllPerformanceAnimationFinished() {
  _carDeckList->SetAnimationStateForAll(UICarCard::CardResultState::Pressed,
                                        UICarCard::CardResultState::Normal);
  // Both ways lead to OnTaskProgressAnimationFinished, so the buttons appear even when the tasks
  // are passed over.
  if (CarsOfCurrentFleet().empty() || !HasPlayerScoredAnything()) return OnTaskProgressAnimationFinished();
  _performanceController->SetFinalState();
  _progressController->Reapint(CarsOfCurrentFleet(), [this] { OnTaskProgressAnimationFinished(); });
}

void ResultScreen::OnTaskProgressAnimationFinished() {
  SetActiveSafe(std::vector{_fx, _buttonContainer}, true);
  _buttonCanvas->interactable = true;
  // An empty task list counts as complete, since all_of is true for no elements. Amounts of 5 of 5
  // and 3 of 4 give the continue button.
  const bool areAllComplete = std::ranges::all_of(TaskInfo::Tasks(), [](const TaskInfo::Data& task) {
    return UIResultTaskProgressController::AmountOf(task.stat, CarsOfCurrentFleet()) >= task.steps;
  });
  OfferButton(areAllComplete ? _collectButton : _continueButton, true);
}

// --- taps ---

void ResultScreen::OnScreenClick() {
  constexpr double doubleTapSeconds = 0.5;
  // The time starts at -1, so the first tap is no repeat. Taps at 10.0 and 10.3 s make a double
  // tap, as 10.3 < 10.5. With the second at 11.0 s the later cars still play, but that tap reaches
  // the progress controller even if its animation isn't running.
  const bool isRepeated = _skipClickTime > 0;
  if (isRepeated && Time::Now() < _skipClickTime + doubleTapSeconds) _skipAllAnimation = true;
  _skipClickTime = Time::Now();
  _performanceController->SetSkipAnimation(true);
  if (isRepeated || !_progressController->IsAnimationFinished()) _progressController->SetSkipAnimation(true);
}

void ResultScreen::OnCollectButtonClick() {
  // Switched off before collecting starts, so that a second tap can't collect again while the
  // callback is pending.
  _collectButton->interactable = false;
  _progressController->CollectCash([this] { OnGearsCollected(); });
}

void ResultScreen::OnGearsCollected() {
  ShowAnew(*_fx);
  OfferButton(_continueButton, true);
  SetActiveSafe(_collectButton, false);
}

void ResultScreen::GotoGarage() {
  _selectedCarIndex = 0;
  _carDeckList->ResetAll();
  _performanceController->ResetProgress();
  ResultScreenLeave::LeaveToGarage();
}

void ResultScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  using T = ResultScreen;
  table.Field("animatorMainFinish", &T::_animatorMainFinish).Field("carDeckList", &T::_carDeckList);
  table.Field("performanceController", &T::_performanceController);
  table.Field("progressController", &T::_progressController).Field("continueButton", &T::_continueButton);
  table.Field("collectButton", &T::_collectButton).Field("screenButton", &T::_screenButton);
  table.Field("addCoins", &T::_addCoins).Field("buttonContainer", &T::_buttonContainer).Field("fx", &T::_fx);
  table.Field("buttonCanvas", &T::_buttonCanvas);
}
template struct Registered<ResultScreen>;

}  // namespace zr
