#pragma once

#include <string>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class UIRewardCurrency;

// Tells what the player has received when a limited-time event ended. The server has granted it already.
class EventEndingRewardScreen : public SimpleScreen<EventEndingRewardScreen> {
 public:
  static void Show(std::string currencyType, int currencyCount);  // by the name of a TCashType

  void OnShow() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Button> _collectBtn;
  Ref<UIRewardCurrency> _currency;

  // --- state ---
  std::string _currencyType;
  int _currencyCount = 0;
};

// Nothing opens these two screens, and they have no content of their own.
class EventPackScreen : public SimpleScreen<EventPackScreen> {
 public:
  void OnShow() override;
};
class EventDetailsScreenV2 : public SimpleScreen<EventDetailsScreenV2> {};
class EventDetail : public Component {};

}  // namespace zr
