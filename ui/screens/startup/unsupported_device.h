#pragma once

#include <string>

#include "ui/framework/screens/base_screen.h"

namespace zr {

// The screen of the start-up scene. It has no behaviour of its own.
class InitScreen : public SimpleScreen<InitScreen> {};

// Tells the player that the device can't run the game. Any answer quits.
class UnsupportedDevicePopupController : public Component {
 public:
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  std::string _header, _content, _okText;  // localisation keys
};

}  // namespace zr
