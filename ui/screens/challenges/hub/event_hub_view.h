/*
 * Declares the hub's view and the card that it uses three times. The screen calls Init with its
 * actions and later Repaint with its model, and the view passes the matching parts on to its
 * cards.
 */
#pragma once

#include <functional>

#include "ui/screens/challenges/hub/event_hub_screen.h"

namespace zr {

// Forward declarations are enough here, since the card holds these types only through Ref.
class Button;
class ContentDisabler;
class Label;
class UICarClassIcon;
class UICarTierLabel;
class UIGrayscale;
class UITimer;

// The card of one challenge: ui/challenges/hub_card.
class EventHUBItemView : public Component {
 public:
  // Repaint tells only the daily card apart: the other two switch their timer between two labels
  // according to availability, and the daily one leaves its label alone.
  enum class ChallengeType { DailyChallenge, WeeklyChallenge, GameEvents };

  void Init(std::function<void()> onOpen, std::function<void()> onFinishTimer);
  void Repaint(const EventHUBViewModel::EventHUBViewModelChallenge& model);

  static void Describe(FieldTable& table);

 private:
  void ApplyTutorialControls() const;
  void RepaintAllowedCars(const EventHUBViewModel::EventHUBViewModelChallenge& model) const;

  // --- settings ---
  Ref<ContentDisabler> _tutorialContentDisabler;  // may be missing
  Ref<UITimer> _timer;
  Ref<UICarClassIcon> _classIcon;
  Ref<UICarTierLabel> _tierLabel;
  Ref<Label> _howToUnlock;
  // Of the two icons for all classes and all tiers, at most one is active at a time.
  Ref<SceneObject> _allClassIcon, _allTiersIcon, _classFrame;
  Ref<SceneObject> _disabledContent;  // covers a locked card
  Ref<Button> _button;
  Ref<SceneObject> _notification;
  Ref<UIGrayscale> _grayscale;  // may be missing
  ChallengeType _challengeType = ChallengeType::DailyChallenge;

  // --- state ---
  std::function<void()> _onFinishTimer;
};

class EventHUBView : public Component {
 public:
  void Init(std::function<void()> onOpenDaily, std::function<void()> onOpenWeekly,
            std::function<void()> onOpenEvents, const std::function<void()>& onRepaint);
  void Repaint(const EventHUBViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<EventHUBItemView> _dailyChalenge, _weeklyChalenge, _gameEvents;
};

}  // namespace zr
