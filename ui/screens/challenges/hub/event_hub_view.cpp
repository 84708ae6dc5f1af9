/*
 * Draws the hub's three cards from the screen's view model. The outer view gives each card its
 * open action and then, on a repaint, its own part of the model. From that part the card derives
 * its locked look, its countdown, its notification and the mark for the cars it admits. One
 * repaint callback is shared by the three timers, so a countdown that ends on one card can refresh
 * them all. Init belongs before Repaint, because Repaint passes the stored callback on to the
 * timer.
 */
#include "ui/screens/challenges/hub/event_hub_view.h"

#include "foundation/objects/object_extensions.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/modes/content_disabler.h"
#include "platform/canvas/text/label.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<EventHUBItemView>;
template struct Registered<EventHUBView>;

void EventHUBItemView::Init(std::function<void()> onOpen, std::function<void()> onFinishTimer) {
  ApplyTutorialControls();
  UIHelper::SetAction(_button, this, std::move(onOpen));
  _onFinishTimer = std::move(onFinishTimer);
}

// Runs from both Init and Repaint, so that a card follows the tutorial's state as it was at the
// latest repaint.
void EventHUBItemView::ApplyTutorialControls() const {
  if (!_tutorialContentDisabler) return;
  DailyChallengeManager::IsTutorial() ? _tutorialContentDisabler->DisableContent()
                                      : _tutorialContentDisabler->EnableContent();
}

void EventHUBItemView::Repaint(const EventHUBViewModel::EventHUBViewModelChallenge& model) {
  constexpr float lockedGray = 0.95f;
  _timer->Init(model.nextTimestamp, {}, _onFinishTimer);
  ApplyTutorialControls();
  RepaintAllowedCars(model);

  // Either reason makes the card look locked, but the button follows availability alone: a card
  // that is available and not yet unlocked is grey and covered, yet still interactable.
  const bool isLocked = !model.isAvailable || !model.isUnlocked;
  SetActiveSafe(_disabledContent, isLocked);
  _button->interactable = model.isAvailable;
  SetActiveSafe(_notification, model.hasNotification && !isLocked);
  if (_grayscale) _grayscale->SetGrayscale(isLocked ? lockedGray : 0.0f);
  SetActiveSafe(_classFrame, model.isUnlocked);
  // An end time of 0 means that there is no countdown, so the timer stays hidden even on an
  // unlocked card.
  SetActiveSafe(_timer, model.isUnlocked && model.nextTimestamp > 0);
  _howToUnlock->text = model.isUnlocked ? "" : model.howToUnlock;

  // This comes last, because a timer that is shown for the first time returns to its main label.
  if (_challengeType != ChallengeType::DailyChallenge)
    model.isAvailable ? _timer->UseMainLabel() : _timer->UseLabel2();
}

// Shows exactly one of four marks: showClass picks the pair for classes or the pair for tiers, and
// within the pair it is either the single value or the icon for all. With showClass false and a
// carTier of None, for example, just _allTiersIcon is active.
void EventHUBItemView::RepaintAllowedCars(const EventHUBViewModel::EventHUBViewModelChallenge& model) const {
  const bool showsOneClass = model.showClass && !model.allClassesAvaliable;
  const bool showsOneTier = !model.showClass && model.carTier != schema::CarTier::None;
  SetActiveSafe(_classIcon, showsOneClass);
  SetActiveSafe(_allClassIcon, model.showClass && !showsOneClass);
  SetActiveSafe(_tierLabel, showsOneTier);
  SetActiveSafe(_allTiersIcon, !model.showClass && !showsOneTier);
  if (showsOneClass) _classIcon->Set(model.carClass);
  if (showsOneTier) _tierLabel->Set(model.carTier);
}

void EventHUBItemView::Describe(FieldTable& table) {
  using Self = EventHUBItemView;
  table.Field("tutorialContentDisabler", &Self::_tutorialContentDisabler, "none");
  table.Field("timer", &Self::_timer)
      .Field("classIcon", &Self::_classIcon)
      .Field("tierLabel", &Self::_tierLabel);
  table.Field("allClassIcon", &Self::_allClassIcon).Field("allTiersIcon", &Self::_allTiersIcon);
  table.Field("classFrame", &Self::_classFrame).Field("disabledContent", &Self::_disabledContent);
  table.Field("button", &Self::_button).Field("notification", &Self::_notification);
  table.Field("howToUnlock", &Self::_howToUnlock);
  table.Field("grayscale", &Self::_grayscale, "none").Field("challengeType", &Self::_challengeType);
}

// The open actions are moved, as each has one owner, while onRepaint is copied into each card.
void EventHUBView::Init(std::function<void()> onOpenDaily, std::function<void()> onOpenWeekly,
                        std::function<void()> onOpenEvents, const std::function<void()>& onRepaint) {
  _dailyChalenge->Init(std::move(onOpenDaily), onRepaint);
  _weeklyChalenge->Init(std::move(onOpenWeekly), onRepaint);
  _gameEvents->Init(std::move(onOpenEvents), onRepaint);
}

void EventHUBView::Repaint(const EventHUBViewModel& model) {
  _dailyChalenge->Repaint(model.dailyChallenge);
  _weeklyChalenge->Repaint(model.weeklyChallenge);
  _gameEvents->Repaint(model.gameEvents);
}

void EventHUBView::Describe(FieldTable& table) {
  table.Field("dailyChalenge", &EventHUBView::_dailyChalenge)
      .Field("weeklyChalenge", &EventHUBView::_weeklyChalenge)
      .Field("gameEvents", &EventHUBView::_gameEvents);
}

}  // namespace zr
