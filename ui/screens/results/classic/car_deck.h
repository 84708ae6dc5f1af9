#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

class Animator;
class Label;
class OwnedCar;
class Toggle;

// A car's card on the classic result. It tells by its state whether the player has raced with that car.
class UICarCard : public Component {
 public:
  enum class CardResultState { Normal, Pressed, Disabled };  // the names of its animator's triggers

  void Repaint(std::shared_ptr<OwnedCar> car, bool isSelectedSlot);
  void Repaint(schema::CarBaseId carName, bool isSelectedSlot, int level);
  void SetName(const std::string& name);
  void OnToggle(bool isOn);
  void PlayStateAnimation(CardResultState state);  // nothing without the result animator

  schema::CarBaseId CarBaseId() const { return _carBaseId; }
  const std::shared_ptr<OwnedCar>& ProfileCar() const { return _profileCar; }  // none on a card of the deck
  CardResultState ResultAnimationState() const { return _currentResultAnimatorState; }

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Routine ShowInitialChoice();

  // --- settings ---
  std::vector<Ref<Label>> _carName;
  Ref<SceneObject> _activeBackground;
  Ref<Label> _level;                                        // may be missing
  Ref<Animator> _animator, _cardResultAnimator;             // may be missing
  Ref<Toggle> _toggle;                                      // may be missing
  std::vector<Ref<Animator>> _otherToggleAnimators;         // of the other cards in its group
  Ref<SceneObject> _buttonActive, _buttonInactive, _arrow;  // may be missing
  Ref<SceneObject> _carIcon, _carStars;                     // only stored, and may be missing

  // --- state ---
  schema::CarBaseId _carBaseId = schema::CarBaseId::None;
  std::shared_ptr<OwnedCar> _profileCar;
  CardResultState _currentResultAnimatorState = CardResultState::Normal;
};

// Lays the cards down one after the other.
class ResultScreenCarDeckList : public Component {
 public:
  using CardState = UICarCard::CardResultState;

  void PlayNext(schema::CarBaseId carName, std::function<void()> onFinished);  // nothing when no card is left
  void SetAnimationStateForAll(CardState fromState, CardState toState);
  void SetAnimationStateForAll(CardState state);
  void ResetAll();

  void OnDisabled() override { _currentIndex = 0; }
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  std::vector<Ref<UICarCard>> _carDeckList;

  // --- state ---
  int _currentIndex = 0;  // of the next card
};

}  // namespace zr
