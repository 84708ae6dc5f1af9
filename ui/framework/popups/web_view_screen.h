#pragma once

#include <string_view>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// Where a page of the web would be shown. There is no browser inside the game: the address is for the player to copy.
// "text://Privacy policy" is a page that ships with the game instead: its title, and the language tables have what it
// says under "Privacy policy text".
class WebViewScreen : public SimpleScreen<WebViewScreen> {
 public:
  static void Describe(FieldTable& table);
  static constexpr std::string_view shippedText = "text://";
  static void Open(std::string_view address);

  void OnEnabled() override;

 private:
  Ref<Button> areaClose, closeBtn;
  Ref<Label> titleLabel, pageLabel;
};

}  // namespace zr
