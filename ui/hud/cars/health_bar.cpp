/*
 * Draws a car's hit points as a row of segments and animates their loss. SetTarget builds the row
 * and takes the starting values; until then OnFrame does nothing. From then on OnFrame compares
 * the car's hit points with the last known ones, so a change from any source starts the sequence
 * of base, blink and red layers, driven by one state and one timer. The hit event plays only the
 * extra animation for abilities and doesn't touch the bar.
 */
#include "ui/hud/cars/health_bar.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

template struct Registered<CarHealthBarElement>;
template struct Registered<CarHealthBarController>;

void CarHealthBarElement::SetLevel(HealthBarLevel level) {
  if (level == _level || !baseLayerAnimator) return;
  // Clears the trigger of the old level, so that one the animator hasn't consumed yet can't fire
  // after the new one.
  baseLayerAnimator->ResetTrigger(ToText(std::exchange(_level, level)));
  baseLayerAnimator->SetTrigger(ToText(level));
}

void CarHealthBar::Clear() {
  // Measured only once, because Create narrows this same segment to its share. Measuring again
  // would shrink the whole bar with each new target.
  if (!_baseWidth) _baseWidth = healthBarElement->Get<AnchoredRect>()->sizeDelta.x;
  // Starts at 1 because the first entry is the template itself, which later copies are made from.
  for (size_t i = 1; i < _elements.size(); ++i) Destroy(Ref<SceneObject>(_elements[i].element->Object()));
  _elements.clear();
}

void CarHealthBar::Create(float maxHp) {
  Clear();
  _maxHp = maxHp;
  float x = healthBarElement->Get<AnchoredRect>()->anchoredPosition.x;
  // For 60 hit points at 25 per segment this makes segments of 25, 25 and 10. A bar 120 wide is
  // split into 50, 50 and 20. A maximum of zero makes no segments, and a segment size of zero
  // would otherwise loop forever.
  for (float left = maxHp; left > 0 && healthPerElement > 0; left -= healthPerElement) {
    const auto element =
        _elements.empty() ? healthBarElement : Copy(healthBarElement, healthBarElement->Object().Parent());
    _elements.push_back({std::min(left, healthPerElement), element});
    AnchoredRect& area = *element->Get<AnchoredRect>();
    area.anchoredPosition.x = x;
    area.sizeDelta.x = *_baseWidth * _elements.back().hpCapacity / maxHp;
    x += area.sizeDelta.x;
  }
}

void CarHealthBar::Update(float hp) const {
  for (const Layer layer : {Layer::Base, Layer::Blink, Layer::Red}) UpdateHp(layer, hp);
}

void CarHealthBar::UpdateHp(Layer layer, float hp) const {
  using enum CarHealthBarElement::HealthBarLevel;
  // Taken from the whole bar before the loop uses hp up, so the segments share one level. The
  // limits are exclusive: with a maximum of 100 and the default shares, 25 is still Middle and 24
  // is Low.
  const auto level = hp < lowLevelHPPercent * _maxHp      ? Low
                     : hp < middleLevelHPPercent * _maxHp ? Middle
                                                          : High;
  // Fills from the left: 30 hit points over segments of 25, 25 and 10 give fills of 1, 0.2 and 0.
  // The rest goes negative after the second, which the clamp turns into empty.
  for (const auto& [capacity, element] : _elements) {
    if (layer == Layer::Base) element->SetLevel(level);
    (layer == Layer::Base    ? element->baseLayer
     : layer == Layer::Blink ? element->blinkLayer
                             : element->redLayer)
        ->fillAmount = Clamp01(hp / capacity);
    hp -= capacity;
  }
}

// --- CarHealthBarController ---

void CarHealthBarController::SetTarget(CarController& car, float maxHp) {
  // Without this, hits on the previous car would still play the animation here.
  if (_destructible) _destructible->onHit.Remove(this, &CarHealthBarController::OnHit);
  _destructible = car.Destructible();
  _destructible->onHit.Add(this, &CarHealthBarController::OnHit);
  // Equal values keep the first frame from taking the new car's hit points for a loss.
  _currentHp = _prevHp = _destructible->Hp();
  _currPredictedDamage = _timer = 0;
  _state = State::WaitingForHit;
  healthBar.Create(maxHp < 0 ? _destructible->maxHp : maxHp);
  healthBar.Update(_currentHp);
}

void CarHealthBarController::Show() const { SetActiveSafe(heavyDamageAnimation, true); }

void CarHealthBarController::OnHit(Collidable&, float, DamageType type, Ref<DamageDealer>) {
  if (type == DamageType::Ability && heavyDamageAnimation) heavyDamageAnimation->SetTrigger("damageAnim");
}

void CarHealthBarController::OnHpChanged(float hp) {
  // A change during a running animation ends that one first. If 100 fell to 80 and now falls to
  // 50, the layers jump to 80, the base drops to 50, and red later slides from 80 to 50.
  if (_state != State::WaitingForHit) healthBar.Update(_currentHp);
  _prevHp = std::exchange(_currentHp, hp);
  _currPredictedDamage = 0;
  _state = State::WaitingForBlink;
  _timer = blinkTime;
  healthBar.UpdateHp(CarHealthBar::Layer::Base, hp);
}

void CarHealthBarController::OnFrame() {
  using enum CarHealthBar::Layer;
  if (!_destructible) return;
  if (_destructible->Hp() != _currentHp) OnHpChanged(_destructible->Hp());
  switch (_state) {
    case State::WaitingForHit:
      // Redraws only when the prediction changes. The red layer keeps showing the confirmed hit
      // points, and a prediction that goes back to zero restores the other two.
      if (std::exchange(_currPredictedDamage, _destructible->predictedDamage) ==
          _destructible->predictedDamage)
        return;
      for (const auto layer : {Base, Blink})
        healthBar.UpdateHp(layer, std::max(_currentHp - _currPredictedDamage, 0.0f));
      return;
    case State::WaitingForBlink:
      if ((_timer -= Time::Delta()) >= 0) return;
      _state = State::WaitingForDecrease;
      // Adds instead of assigning, so that the time by which the frame overshot counts: a timer at
      // -0.05 starts a slide of 0.25 with 0.2 left.
      _timer += decreaseTime;
      return healthBar.UpdateHp(Blink, _currentHp);
    case State::WaitingForDecrease:
      if ((_timer -= Time::Delta()) < 0) _state = State::WaitingForHit;
      // The timer runs down, so the share goes from 1 to 0 and red from the previous value to the
      // current one. Halfway from 100 to 60 it stands at 80.
      return healthBar.UpdateHp(Red, Lerp(_currentHp, _prevHp, InverseLerp(0, decreaseTime, _timer)));
  }
}

void CarHealthBarElement::Describe(FieldTable& table) {
  table.Field("baseLayer", &CarHealthBarElement::baseLayer);
  table.Field("blinkLayer", &CarHealthBarElement::blinkLayer);
  table.Field("redLayer", &CarHealthBarElement::redLayer);
  table.Field("baseLayerAnimator", &CarHealthBarElement::baseLayerAnimator);
}

void CarHealthBar::Describe(FieldTable& table) {
  table.Field("healthBarElement", &CarHealthBar::healthBarElement);
  table.Field("healthPerElement", &CarHealthBar::healthPerElement);
  table.Field("lowLevelHPPercent", &CarHealthBar::lowLevelHPPercent);
  table.Field("middleLevelHPPercent", &CarHealthBar::middleLevelHPPercent);
}

// The hit points, state and timer aren't listed, as SetTarget sets them afresh.
void CarHealthBarController::Describe(FieldTable& table) {
  table.Field("healthBar", &CarHealthBarController::healthBar);
  table.Field("blinkTime", &CarHealthBarController::blinkTime);
  table.Field("decreaseTime", &CarHealthBarController::decreaseTime);
  table.Field("heavyDamageAnimation", &CarHealthBarController::heavyDamageAnimation);
}

}  // namespace zr
