#pragma once

#include <string>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// Where a page of the web would be shown. There is no browser inside the game: the address is for the player to copy.
class WebViewScreen : public SimpleScreen<WebViewScreen> {
 public:
  static void Describe(FieldTable& table);
  static void Open(const std::string& address);

  void OnEnabled() override;

 private:
  Ref<Button> areaClose, closeBtn;
  Ref<Label> titleLabel, addressLabel;
};

}  // namespace zr
