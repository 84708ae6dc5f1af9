/*
 * Shows a car's postcard and a hint while a short countdown runs, then pays through callbacks.
 * Open sets up a showing, OnFrame lowers the clock, and Dismiss removes the screen at zero or on a
 * click. Finish reports the end once, whichever way the screen goes, and takes the time left as
 * proof of whether the break was watched.
 */
#include "ui/screens/ads/short_break_screen.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/containers/lists.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

namespace {

// Kept in the world's state and not in the screen, so the choice outlives a screen that is
// destroyed.
struct LatestPostcard {
  std::string car;
};

}  // namespace

bool ShortBreakScreen::Open(std::function<void()> onReward, std::function<void()> onHidden) {
  const Ref<ShortBreakScreen> screen = SimpleScreen::Open();
  if (!screen) return false;
  screen->_onReward = std::move(onReward);
  screen->_onHidden = std::move(onHidden);
  screen->_secondsLeft = breakSeconds;
  screen->hintLabel->text = screen->hint->GetHintText();
  screen->ShowPostcard();
  screen->ShowCountdown();
  return true;
}

void ShortBreakScreen::OnCreated() { closeBtn->onClick.Add(this, &ShortBreakScreen::Dismiss); }

void ShortBreakScreen::OnFrame() {
  if (!_onHidden || _secondsLeft <= 0) return;
  _secondsLeft -= Time::RealDelta();
  ShowCountdown();
  if (_secondsLeft <= 0) Dismiss();
}

// Draws from a copy of the list without the car shown last: after B, a list of A, B and C leaves A
// or C. The list needs two different names, or a later showing has nothing to draw from. `latest`
// is a reference, so assigning it also stores the choice for the next time.
void ShortBreakScreen::ShowPostcard() {
  std::string& latest = WorldState<LatestPostcard>().car;
  std::vector<std::string> others = postcards;
  std::erase(others, latest);
  latest = AtRandom(others);
  carLabel->text = latest;
  IconManager::GetPostcardAsync(latest, IconInto(picture));
}

void ShortBreakScreen::ShowCountdown() {
  countdownLabel->text = std::to_string(std::max(ToInt(std::ceil(_secondsLeft)), 1));
}

void ShortBreakScreen::Dismiss() {
  Close();
  if (InStack())
    ScreenController::Instance().RemoveScreenFromStack<ShortBreakScreen>();  // it was the only screen
  Finish();  // a screen that is removed, and not popped, gets no OnPop
}

// The callbacks open other screens, so they wait until the stack has settled.
void ShortBreakScreen::Finish() {
  if (!_onHidden) return;
  // Closing with 0.4 seconds left still gives no reward, as only a clock at or below zero counts.
  if (_secondsLeft <= 0) World::Post(std::move(_onReward));
  World::Post(std::exchange(_onHidden, nullptr));
}

void ShortBreakScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("postcards", &ShortBreakScreen::postcards).Field("picture", &ShortBreakScreen::picture);
  table.Field("hint", &ShortBreakScreen::hint).Field("hintLabel", &ShortBreakScreen::hintLabel);
  table.Field("carLabel", &ShortBreakScreen::carLabel);
  table.Field("countdownLabel", &ShortBreakScreen::countdownLabel);
  table.Field("closeBtn", &ShortBreakScreen::closeBtn);
}
template struct Registered<ShortBreakScreen>;

}  // namespace zr
