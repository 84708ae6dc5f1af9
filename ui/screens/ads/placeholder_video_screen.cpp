/*
 * Plays a timed screen in place of a video and reports its end through two callbacks. Open fills
 * the labels and sets the clock, OnFrame runs it down, and Dismiss takes the screen away at zero
 * or on a click. Several ways of closing lead to Finish, so `_onHidden` doubles as the mark that a
 * showing hasn't been reported yet.
 */
#include "ui/screens/ads/placeholder_video_screen.h"

#include <utility>

#include "foundation/localization/localization.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"

namespace zr {

bool PlaceholderVideoScreen::Open(std::function<void()> onReward, std::function<void()> onHidden) {
  const Ref<PlaceholderVideoScreen> screen = SimpleScreen::Open();
  if (!screen) return false;
  // `onHidden` must not be empty: without it OnFrame doesn't count, and Finish reports nothing,
  // not even the reward.
  screen->_onReward = std::move(onReward);
  screen->_onHidden = std::move(onHidden);
  screen->_secondsLeft = videoSeconds;
  screen->titleLabel->text = Localize("A short break");
  screen->noteLabel->text = Localize("Thank you for watching!");
  screen->hintLabel->text = Localize("Wait for your reward, or close this to go without it.");
  screen->ShowCountdown();
  return true;
}

void PlaceholderVideoScreen::OnCreated() { closeBtn->onClick.Add(this, &PlaceholderVideoScreen::Dismiss); }

void PlaceholderVideoScreen::OnFrame() {
  if (!_onHidden || _secondsLeft <= 0) return;
  _secondsLeft -= Time::RealDelta();
  ShowCountdown();
  if (_secondsLeft <= 0) Dismiss();
}

void PlaceholderVideoScreen::Dismiss() {
  Close();
  if (InStack())
    ScreenController::Instance().RemoveScreenFromStack<PlaceholderVideoScreen>();  // it was the only screen
  Finish();  // a screen that is removed, and not popped, gets no OnHide
}

void PlaceholderVideoScreen::ShowCountdown() {
  // Rounds up, so 2.1 seconds left read as 3. The lower bound keeps the last frame, at 0 or just
  // below, from showing 0.
  countdownLabel->text = std::to_string(std::max(ToInt(std::ceil(_secondsLeft)), 1));
}

// The callbacks open other screens, so they wait until the stack has settled.
void PlaceholderVideoScreen::Finish() {
  // Dismiss can get here twice, through OnHide and by its own call. The first pass empties
  // `_onHidden`, so the second posts nothing.
  if (!_onHidden) return;
  if (_secondsLeft <= 0) World::Post(std::move(_onReward));
  World::Post(std::exchange(_onHidden, nullptr));
}

void PlaceholderVideoScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("backdrop", &PlaceholderVideoScreen::backdrop, "backdrop");
  table.Field("closeBtn", &PlaceholderVideoScreen::closeBtn, "close");
  table.Field("titleRoot", &PlaceholderVideoScreen::titleRoot, "header, heading");
  table.Field("titleLabel", &PlaceholderVideoScreen::titleLabel, "in titleRoot, title");
  table.Field("noteLabel", &PlaceholderVideoScreen::noteLabel, "text");
  table.Field("countdownLabel", &PlaceholderVideoScreen::countdownLabel, "body, title");
  table.Field("hintLabel", &PlaceholderVideoScreen::hintLabel, "text");
}
template struct Registered<PlaceholderVideoScreen>;

}  // namespace zr
