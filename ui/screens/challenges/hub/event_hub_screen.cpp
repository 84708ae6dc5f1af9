/*
 * Shows the daily challenge, the weekly challenge and the game events as cards, and opens the one
 * that is tapped. A repaint asks the managers for their state anew, fills the whole model and
 * passes it to the view. Repaints are started by showing the screen, by the view's last callback
 * from Init and, while the screen is enabled, by the managers' events. The weekly card has a
 * further step, since a tap may unlock the mode instead of opening it.
 */
#include "ui/screens/challenges/hub/event_hub_screen.h"

#include <algorithm>
#include <limits>

#include "foundation/localization/localization.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "meta/features/features_locker.h"
#include "ui/framework/popups/notifications.h"
#include "ui/screens/challenges/daily/daily_challenge_screen.h"
#include "ui/screens/challenges/hub/event_hub_view.h"
#include "ui/screens/challenges/weekly/weekly_challenge_screen.h"
#include "ui/screens/events/list/events_screen.h"

namespace zr {

template struct Registered<EventHUBScreenLocalization>;
template struct Registered<EventHUBScreen>;

// In the tutorial the class is fixed, and the manager's active class isn't asked for.
schema::CarClass EventHUBViewModelHelper::DailyChallengeClass() {
  return DailyChallengeManager::IsTutorial() ? DailyChallengeManager::tutorialClass
                                             : DailyChallengeManager::Instance()->ActiveClass();
}

namespace {

// The countdown runs to the first change of the list: the next event to end, or to start while none runs.
EventHUBViewModel::EventHUBViewModelChallenge DescribeGameEvents() {
  const GameEventsManager& manager = *GameEventsManager::Instance();
  EventHUBViewModel::EventHUBViewModelChallenge card{.isUnlocked = true,
                                                     .hasNotification = manager.HasNewEvents()};
  // The largest value stands for "none found", so that min accepts the first real time.
  int32_t nextEnd = std::numeric_limits<int32_t>::max(), nextStart = nextEnd;
  for (const GameEventPtr& event : manager.GetEventsHUB()) {
    if (event->IsFinished()) continue;
    // One started event is enough, and later ones that haven't started don't take it back.
    card.isAvailable |= event->IsStarted();
    if (!event->IsStarted())
      nextStart = std::min(nextStart, event->StartsAtSeconds());
    else if (!event->IsEndless())
      nextEnd = std::min(nextEnd, event->EndsAtSeconds());
  }
  // With one event running until 900 and another starting at 400 this gives 900. With only the
  // second it gives 400.
  const int32_t next = card.isAvailable ? nextEnd : nextStart;
  // No time was found if the list is empty or finished, or if all the running events are endless.
  // The card then gets 0 instead of the marker value.
  card.nextTimestamp = next == std::numeric_limits<int32_t>::max() ? 0 : next;
  return card;
}

}  // namespace

void EventHUBViewModelHelper::UpdateModel(EventHUBViewModel& model) {
  const DailyChallengeManager& daily = *DailyChallengeManager::Instance();
  model.dailyChallenge = {.nextTimestamp = daily.NextDayTimestamp(),
                          .isAvailable = true,
                          .isUnlocked = true,
                          .allClassesAvaliable = daily.CanSelectClass(),
                          .hasNotification = daily.HasNotification(),
                          .carClass = DailyChallengeClass(),
                          .showClass = true};

  // howToUnlock isn't set here, because its text needs the screen's localization; RepaintAsync
  // adds it.
  const WeeklyChallengeHubModel weekly = WeeklyChallengeManager::Instance()->GetWeeklyChallengeHubModel();
  model.weeklyChallenge = {.nextTimestamp = weekly.nextTimestamp,
                           .isAvailable = weekly.isAvailable,
                           .isUnlocked = weekly.isUnlocked,
                           .hasNotification = weekly.newChallengeAvaliable,
                           .carTier = weekly.allowedTier};
  model.gameEvents = DescribeGameEvents();
}

void EventHUBScreenLocalization::Describe(FieldTable& table) {
  table.Field("lockedWeeklyChallengesText", &EventHUBScreenLocalization::lockedWeeklyChallengesText);
}

// A screen that was only laid on the stack for the way back is shown without a repaint of the stack's.
void EventHUBScreen::OnShow(bool) {
  _view->Init(
      OpenDailyChallenge, [this] { OpenWeeklyChallenge(); }, [] { EventsScreen::Open(); },
      [this] { StartRepaintAsync(); });
  if (!IsRepaint()) StartRepaintAsync();
}

// Each Add needs its Remove in OnDisabled with the same object and method, or the screen would
// still be called while disabled.
void EventHUBScreen::OnEnabled() {
  DailyChallengeManager::onNewDay.Add(this, &BaseScreen::StartRepaintAsync);
  WeeklyChallengeManager::onUpdateState.Add(this, &BaseScreen::StartRepaintAsync);
}

void EventHUBScreen::OnDisabled() {
  DailyChallengeManager::onNewDay.Remove(this, &BaseScreen::StartRepaintAsync);
  WeeklyChallengeManager::onUpdateState.Remove(this, &BaseScreen::StartRepaintAsync);
}

Routine EventHUBScreen::RepaintAsync() {
  EventHUBViewModelHelper::UpdateModel(_viewModel);
  // Has to follow UpdateModel, which assigns the whole weekly card and so wipes this text.
  _viewModel.weeklyChallenge.howToUnlock = HowToUnlockWeeklyChallenges();
  // co_return is what makes this body a coroutine, although it waits for nothing.
  co_return _view->Repaint(_viewModel);
}

void EventHUBScreen::OpenDailyChallenge() { DailyChallengeScreen::OpenAsync(); }

// A tap has three outcomes: an unlocked mode opens, one that can't be unlocked yet shows what is
// needed, and one that can is unlocked on the spot.
void EventHUBScreen::OpenWeeklyChallenge() {
  if (FeaturesLocker::IsUnlocked(Feature::WeeklyChallenges)) return WeeklyChallengeScreen::Open();
  if (!WeeklyChallengeManager::ModeCanBeUnlocked())
    return NotificationService::Instance()->ShowMessage(HowToUnlockWeeklyChallenges(), true);
  // Whoever has a car of the level needn't wait for the announcement. The lesson begins here and leads on.
  FeaturesLocker::Unlock(Feature::WeeklyChallenges);
  // Draws the cards with the new state; this branch doesn't open the weekly screen itself.
  StartRepaintAsync();
}

// Asks the same question as OpenWeeklyChallenge, so the card invites a tap when the mode can be
// unlocked. The message shown there comes only after a "no", so it names the car level.
std::string EventHUBScreen::HowToUnlockWeeklyChallenges() const {
  if (WeeklyChallengeManager::ModeCanBeUnlocked()) return Localize("Tap to open");
  return Format(Localize(_localization->lockedWeeklyChallengesText),
                WeeklyChallengeManager::Instance()->carLevelToUnlockMode);
}

void EventHUBScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &EventHUBScreen::_view).Field("localization", &EventHUBScreen::_localization);
}

}  // namespace zr
