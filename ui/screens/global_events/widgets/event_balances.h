#pragma once

#include <string>

#include "schema/enumerations/global_events.h"
#include "schema/enumerations/seasonal_event.h"
#include "ui/screens/global_events/hub/event_tabs_screen.h"
#include "ui/widgets/resources/profile_values.h"

namespace zr {

class Button;

// Lets the icons of a reward item fly from an object to their counter on that object's screen. The profile has the
// reward already.
void FlyToBalance(SceneObject& start, const std::string& item);

// The balance of one of the global event's currencies.
class UIGECashValue : public BaseUIProfileValue {
 public:
  static void Describe(FieldTable& table);

 private:
  std::string GetMoverTargetType() const override;
  int GetCurrentProfileValue() const override;
  std::string GetCurrentProfileValueText() const override;

  schema::TGECurrency _type = {};
  std::string _format = "{0}";
};

// The balance of one of the seasonal event's currencies.
class UIHalloweenCashValue : public BaseUIProfileValue {
 public:
  static void Describe(FieldTable& table);

 private:
  std::string GetMoverTargetType() const override;
  int GetCurrentProfileValue() const override;
  std::string GetCurrentProfileValueText() const override;

  schema::THalloweenCurrency _type = {};
  std::string _format = "{0}";
};

// Leads to the tab of the global event's hub where a currency is earned.
class UIGECashPlus : public Component {
 public:
  void OnClink();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  EventTab _goto = EventTab::Shop;
  Ref<Button> _button;
};

// The same on the seasonal event's screen.
class UIHalloweenCashPlus : public Component {
 public:
  enum class GoTo { Shop = 0, Roulette = 1, Bingo = 2 };

  void OnClink();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  GoTo _goto = GoTo::Shop;
  Ref<Button> _button;
};

}  // namespace zr
