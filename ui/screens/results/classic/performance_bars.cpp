/*
 * Animates the race's statistics as rows of icons with counters. UIPerformanceController picks the
 * bars with a score and drives them in turn; a bar hands its count to its row, and both work in
 * routines that report through a finished flag, polled frame by frame. The skip flag is passed
 * down from controller to bar to row and lets running routines go on without their waits. Remove
 * empties a bar and has to come before the next filling, or the counts add up.
 */
#include "ui/screens/results/classic/performance_bars.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/layout.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/core/log.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "server/profile/profile.h"
#include "ui/screens/results/classic/result_animation.h"

namespace zr {

namespace {

int PlayerValueOf(RaceStatsType type) {
  return RaceStats::GetValueByAllCars(PlayerContext::PlayerId(), type);
}

}  // namespace

// --- a row of icons ---

void UIResultGridLimiter::OnCreated() { SetActiveSafe(_itemSource, false); }

// Half an average game fills a third of the row, and a whole one two thirds.
void UIResultGridLimiter::Init(int average, int actual) {
  constexpr float headroom = 1.33f;
  // With an average of 20, a game of 5 or 15 points gets a row for 30 points, one of 22 a row for
  // 26.6, and one of 40 a row for 40, which it just fills.
  const float pointsInRow = average >= 2 * actual ? float(3 * (average / 2))
                            : average >= actual   ? 1.5f * float(average)
                                                  : std::max(float(average) * headroom, float(actual));
  if (pointsInRow <= 0) return;
  float& spacing = Get<HorizontalLayout>()->spacing;
  // A row 600 wide for 30 points, at 5 points per icon, limits the spacing to 600 / 30 * 5 = 100.
  // The layout's present spacing is the upper bound, so this can tighten it but not widen it.
  spacing = std::min(spacing, Get<AnchoredRect>()->Size().x / pointsInRow * float(_itemAmountDisplayScale));
}

void UIResultGridLimiter::Add(int count) {
  if (count <= 0) return;
  // Cleared before the routine starts, so that a bar polling right after Add sees a running row.
  _isAnimationFinished = false;
  StartRoutine(Fill(count));
}

Routine UIResultGridLimiter::Fill(int count) {
  const int pulsesPerIcon = _itemAmountAnimationRepeat + 1;
  // With 5 points per icon, one repeat and 20 points, 4 icons pulse twice, so the time is split
  // into 8 steps. For 3 points it is clamp(3, 1, 2) = 2 steps.
  const int steps = count > _itemAmountDisplayScale ? count / _itemAmountDisplayScale * pulsesPerIcon
                                                    : std::clamp(count, 1, pulsesPerIcon);
  const float delay = _maximumAnimationTimeForAllItems / float(steps);
  int repeatsLeft = 0;
  for (int point = 0; point < count; ++point) {
    // The total outlives the call, so without a Remove a later Add first completes the icon begun
    // before.
    const bool isNewIcon = _totalItemsProcessed % _itemAmountDisplayScale == 0;
    if (isNewIcon) {
      SetActiveSafe(_currentItemIcons.emplace_back(Copy(_itemSource, Object())), true);
      repeatsLeft = _itemAmountAnimationRepeat;
    }
    // A new icon doesn't use up a repeat, as || stops before the decrement. Once skipped, the loop
    // still adds the remaining icons, but without repeats or waits.
    if (isNewIcon || (repeatsLeft-- > 0 && !_skipAnimation)) {
      Pulse(*_currentItemIcons.back());
      if (!_skipAnimation) co_await WaitUnlessSkipped(delay, _skipAnimation);
    }
    ++_totalItemsProcessed;
  }
  _isAnimationFinished = true;
}

void UIResultGridLimiter::Pulse(UIResultIcon& icon) const {
  ShowAnew(*icon.image);
  icon.image->Get<Animator>()->SetBool("on", !_skipAnimation);
}

void UIResultGridLimiter::Remove() {
  // Stopping comes first, so that Fill can't go on with destroyed icons. A stopped Fill no longer
  // sets the finished flag, so it is set here; a bar polling it would otherwise wait on.
  StopAllRoutines();
  _isAnimationFinished = true;
  DestroyAndClear(_currentItemIcons);
  _totalItemsProcessed = 0;
}

// --- a bar ---

void UIGameProgress::OnCreated() {
  _animationClipCounter = CurrentClipLength(_counter->Object());
  _fx->SetActive(false);
}

void UIGameProgress::SetSkipAnimation(bool skip) {
  _skipAnimation = skip;
  _resultGrid->SetSkipAnimation(skip);
}

void UIGameProgress::Add(int count) {
  if (count <= 0) return;
  _isAnimationFinished = false;
  _elementsTotalCount += count;
  StartRoutine(Fill(count));
}

Routine UIGameProgress::Fill(int count) {
  // The effect belongs to the first filling after a Remove.
  if (!_isProgressInitialized && !_skipAnimation) _fx->SetActive(true);
  _resultGrid->Add(count);
  while (!_resultGrid->IsAnimationFinished() && !_skipAnimation) co_await NextFrame();
  _isAnimationFinished = _isProgressInitialized = true;
}

void UIGameProgress::SetCounter(bool isFinal) {
  _isAnimationFinished = false;
  StartRoutine(Count(isFinal));
}

Routine UIGameProgress::Count(bool isFinal) {
  // A bar without points finishes at once and shows no counter. A total of 12 reads +12 after a
  // car and 12 in the final state.
  if (_elementsTotalCount > 0) {
    _counter->text = Format(isFinal ? "{0}" : "+{0}", _elementsTotalCount);
    SetActiveSafe(_counter, true);
    if (!_skipAnimation) {
      ShowAnew(_counter->Object());
      co_await WaitUnlessSkipped(_animationClipCounter, _skipAnimation);
    }
  }
  _isAnimationFinished = true;
}

void UIGameProgress::Remove() {
  StopAllRoutines();
  _isAnimationFinished = true;
  _isProgressInitialized = false;
  _elementsTotalCount = 0;
  SetActiveSafe(_counter, false);
  _fx->SetActive(false);
  _resultGrid->Remove();
}

// --- all bars ---

void UIPerformanceController::Init(const std::vector<schema::CarBaseId>&) {
  auto& averages = Profile::averageRaceStatsPerGame;
  // Asking contains() first keeps operator[] from inserting a zero entry into the shared averages.
  for (const RewardContainer& bar : _rewards)
    bar.container->Init(averages.contains(bar.type) ? averages[bar.type] : 0, PlayerValueOf(bar.type));
}

void UIPerformanceController::SetSkipAnimation(bool skip) {
  _skipAnimation = skip;
  for (const RewardContainer& bar : _rewards) bar.container->SetSkipAnimation(skip);
}

void UIPerformanceController::SetProgress(schema::CarBaseId, std::function<void()> onFinished) {
  StartRoutine(FillAndCount(std::move(onFinished)));
}

void UIPerformanceController::SetFinalState() { StartRoutine(CountFinally()); }

void UIPerformanceController::ResetProgress() {
  for (const RewardContainer& bar : _rewards) bar.container->Remove();
}

Routine UIPerformanceController::FillAndCount(std::function<void()> onFinished) {
  std::vector<RewardContainer> scored = _rewards;
  // If no bar has a score, the loops below are empty and onFinished follows without a wait.
  std::erase_if(scored, [](const RewardContainer& bar) { return PlayerValueOf(bar.type) < 1; });
  for (const RewardContainer& bar : scored) {
    bar.container->Add(PlayerValueOf(bar.type));
    co_await WaitFor(bar.container, _waitUntilPreviousFinished);
  }
  // The bars above may overlap, so this waits for the slowest before the counters start, unless
  // skipped.
  for (const RewardContainer& bar : scored) co_await WaitFor(bar.container, true);
  for (const RewardContainer& bar : scored) {
    bar.container->SetCounter(false);
    co_await WaitFor(bar.container, _waitUntilPreviousFinished);
  }
  // Comes last, because the result screen's callback may empty the bars and start the next car's
  // routine on this controller.
  if (onFinished) onFinished();
}

Routine UIPerformanceController::CountFinally() {
  for (const RewardContainer& bar : _rewards) {
    bar.container->SetCounter(true);
    co_await WaitFor(bar.container, _waitUntilPreviousFinished);
  }
}

Routine UIPerformanceController::WaitFor(Ref<UIGameProgress> bar, bool untilFinished) {
  // Either a delay, which lets the bars overlap, or a wait for the bar itself.
  if (!untilFinished) co_await WaitUnlessSkipped(_animationDelay, _skipAnimation);
  while (untilFinished && !_skipAnimation && !bar->IsAnimationFinished()) co_await NextFrame();
}

void UIResultIcon::Describe(FieldTable& table) { table.Field("image", &UIResultIcon::image); }
template struct Registered<UIResultIcon>;
void UIResultGridLimiter::Describe(FieldTable& table) {
  using T = UIResultGridLimiter;
  table.Field("itemSource", &T::_itemSource);
  table.Field("maximumAnimationTimeForAllItems", &T::_maximumAnimationTimeForAllItems);
  table.Field("itemAmountDisplayScale", &T::_itemAmountDisplayScale);
  table.Field("itemAmountAnimationRepeat", &T::_itemAmountAnimationRepeat);
}
template struct Registered<UIResultGridLimiter>;
void UIGameProgress::Describe(FieldTable& table) {
  table.Field("fx", &UIGameProgress::_fx).Field("counter", &UIGameProgress::_counter);
  table.Field("resultGrid", &UIGameProgress::_resultGrid);
}
template struct Registered<UIGameProgress>;
void UIPerformanceController::RewardContainer::Describe(FieldTable& table) {
  table.Field("container", &UIPerformanceController::RewardContainer::container);
  table.Field("type", &UIPerformanceController::RewardContainer::type);
}
void UIPerformanceController::Describe(FieldTable& table) {
  table.Field("rewards", &UIPerformanceController::_rewards);
  table.Field("waitUntilPreviousFinished", &UIPerformanceController::_waitUntilPreviousFinished);
  table.Field("animationDelay", &UIPerformanceController::_animationDelay);
}
template struct Registered<UIPerformanceController>;

}  // namespace zr
