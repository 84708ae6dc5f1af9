#pragma once

#include <string>

#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"
#include "ui/widgets/resources/reward_movement_target.h"

namespace zr {

class UITimer;

// Shows one number of the profile and follows it, with an effect for every change. With a UIIconRewardMovementTarget
// beside it, reward icons fly to it and it counts up as they land.
class BaseUIProfileValue : public Component, public IUIIconRewardMoverTargetLink {
 public:
  int CurrentValue() const { return _currentValue; }  // as it is shown
  Ref<SceneObject> IconTransform() const override { return _icon; }
  void UpdateCount(int delta) override;  // never beyond the profile's number
  virtual void Repaint();
  void PlayVfx();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  virtual void OnProfileUpdateInternal();
  virtual std::string GetMoverTargetType() const = 0;
  virtual int GetCurrentProfileValue() const = 0;
  virtual std::string GetCurrentProfileValueText() const = 0;
  void OnProfileUpdate();

  Ref<SceneObject> _icon;
  int _currentValue = 0;

 private:
  void UpdateView(bool withEffect);

  Ref<Label> _valueTxt;
  Ref<ClipPlayer> _vfxAnim;
};

// The balance of one currency.
class UIProfileFundValue : public BaseUIProfileValue {
 public:
  static void Describe(FieldTable& table);

 private:
  std::string GetMoverTargetType() const override;
  int GetCurrentProfileValue() const override;
  std::string GetCurrentProfileValueText() const override { return std::to_string(_currentValue); }

  schema::TCashType _type = schema::TCashType::Coin;
};

// The tickets and their maximum. They refill without any word from the server, so it looks at them in every frame.
class BaseUIProfileTicketsValue : public BaseUIProfileValue {
 public:
  void Repaint() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnProfileUpdateInternal() override;
  int GetCurrentProfileValue() const override;
  std::string GetCurrentProfileValueText() const override;
  void ShowBooster();  // in place of the icon
  void UpdateRefillTimer();

  Ref<SceneObject> _boosterIcon;
  std::string _colorTicketEmpty = "#ff0000", _colorTicketNormal = "#FFFFFF";
  Ref<UITimer> _refillTimer;                 // until the next ticket; hidden while they are full
  int _lastValue = -1, _refillSeconds = -1;  // as they were last shown
};

class UIProfileTicketsValue : public BaseUIProfileTicketsValue {
  std::string GetMoverTargetType() const override { return "ticket"; }
};

class UIProfileTicketsRefillValue : public BaseUIProfileTicketsValue {
  std::string GetMoverTargetType() const override { return "refill_ticket"; }
};

}  // namespace zr
