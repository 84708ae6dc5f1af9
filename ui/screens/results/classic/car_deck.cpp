/*
 * Shows cars as cards and deals a deck of them one at a time. A card paints its name, level and
 * selection, and remembers the last result state it played. The deck uses that memory: PlayNext
 * returns the previous card from Pressed to Normal, then fills and animates the card at the
 * current index. The finish callback goes to that card's clip listener, which lets the caller time
 * the next step.
 */
#include "ui/screens/results/classic/car_deck.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/toggle.h"
#include "race/session/participants/player_context.h"
#include "server/cars/car_info.h"
#include "server/profile/owned_car.h"
#include "ui/framework/screens/button_effects.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

// --- a card ---

void UICarCard::Repaint(std::shared_ptr<OwnedCar> car, bool isSelectedSlot) {
  // The car is stored before the other overload runs, because that one reads it to decide whether
  // the toggle can be used.
  _profileCar = std::move(car);
  // Levels are counted from 0 in the profile and shown from 1, so a stored 4 appears as 5.
  Repaint(_profileCar->BaseId(), isSelectedSlot, _profileCar->Level() + 1);
}

void UICarCard::Repaint(schema::CarBaseId carName, bool isSelectedSlot, int level) {
  _carBaseId = carName;
  const CarInfo::DataPtr data = CarInfo::GetDataById(carName);
  // An id without car data gives an empty name, which also wipes the name of the card's previous
  // car.
  SetName(data ? data->title : "");
  SetTextSafe(_level, std::to_string(level));
  if (_toggle) {
    // Interactable is set first because the next line reads it. A card with no owned car, or one
    // whose car is not alive, stays off even in the selected slot.
    _toggle->interactable = _profileCar && _profileCar->IsAlive();
    _toggle->SetIsOn(isSelectedSlot && _toggle->interactable);
  }
  SetActiveSafe(std::vector{_buttonActive, _activeBackground, _arrow}, isSelectedSlot);
  SetActiveSafe(_buttonInactive, !isSelectedSlot);
}

void UICarCard::SetName(const std::string& name) {
  for (const Ref<Label>& label : _carName) label->text = name;
}

void UICarCard::OnStarted() {
  if (!_toggle) return;
  _toggle->onValueChanged.Add(this, &UICarCard::OnToggle);
  StartRoutine(ShowInitialChoice());
}

Routine UICarCard::ShowInitialChoice() {
  // The wait lets a Repaint in the same frame set the toggle before it is read.
  co_await EndOfFrame();
  if (_toggle->IsOn() && _animator) _animator->Play("Pressed");
}

void UICarCard::OnToggle(bool isOn) {
  // Switching off needs no work here: the card that is switched on sends the others back to
  // Normal.
  if (!isOn) return;
  if (_animator) _animator->Play("Pressed");
  for (const Ref<Animator>& other : _otherToggleAnimators) other->Play("Normal");
}

void UICarCard::PlayStateAnimation(CardResultState state) {
  // Without a result animator nothing changes: the card is not switched on and its remembered
  // state stays as it was.
  if (!_cardResultAnimator) return;
  _currentResultAnimatorState = state;
  // The card may have been hidden by ResetAll, so it is switched on before its animator gets the
  // trigger.
  Object().SetActive(true);
  // The trigger is the text of the enum value, so renaming a state also means renaming the trigger
  // in the animator.
  _cardResultAnimator->SetTrigger(ToText(state));
}

void UICarCard::Describe(FieldTable& table) {
  using T = UICarCard;
  table.Field("carName", &T::_carName).Field("activeBackground", &T::_activeBackground);
  table.Field("level", &T::_level, "none").Field("animator", &T::_animator, "none");
  table.Field("cardResultAnimator", &T::_cardResultAnimator, "none").Field("toggle", &T::_toggle, "none");
  table.Field("otherToggleAnimators", &T::_otherToggleAnimators);
  table.Field("buttonActive", &T::_buttonActive, "none");
  table.Field("buttonInactive", &T::_buttonInactive, "none").Field("arrow", &T::_arrow, "none");
  table.Field("carIcon", &T::_carIcon, "none").Field("carStars", &T::_carStars, "none");
}
template struct Registered<UICarCard>;

// --- the deck ---

void ResultScreenCarDeckList::PlayNext(schema::CarBaseId carName, std::function<void()> onFinished) {
  // At index 0 the previous card is looked up at -1, so the code relies on At giving an empty
  // reference outside the list.
  const Ref<UICarCard> previous = At(_carDeckList, _currentIndex - 1), card = At(_carDeckList, _currentIndex);
  // Only a Pressed card goes back to Normal. A Disabled one keeps its look while the deck moves
  // on.
  if (previous && previous->ResultAnimationState() == CardState::Pressed)
    previous->PlayStateAnimation(CardState::Normal);
  // Past the last card the index stays put and onFinished is not called, though the previous card
  // has already been returned to Normal.
  if (!card) return;
  card->Repaint(carName, false, 1);
  // Cars used in the race are dealt as Pressed, the others as Disabled.
  card->PlayStateAnimation(Contains(PlayerContext::UsedCars(), carName) ? CardState::Pressed
                                                                        : CardState::Disabled);
  card->Get<AnimatorFinishClipListenerComponent>()->StartDefaultAnimationOnEnable(std::move(onFinished));
  ++_currentIndex;
}

void ResultScreenCarDeckList::SetAnimationStateForAll(CardState fromState, CardState toState) {
  // The comparison uses the state each card last played, so cards in other states are left
  // untouched.
  for (const Ref<UICarCard>& card : _carDeckList)
    if (card->ResultAnimationState() == fromState) card->PlayStateAnimation(toState);
}

void ResultScreenCarDeckList::SetAnimationStateForAll(CardState state) {
  // Playing a state also switches a card on, so this brings back cards that ResetAll has hidden,
  // provided they have a result animator.
  for (const Ref<UICarCard>& card : _carDeckList) card->PlayStateAnimation(state);
}

void ResultScreenCarDeckList::ResetAll() { SetActiveSafe(_carDeckList, false); }

void ResultScreenCarDeckList::Describe(FieldTable& table) {
  table.Field("carDeckList", &ResultScreenCarDeckList::_carDeckList);
}
template struct Registered<ResultScreenCarDeckList>;

}  // namespace zr
