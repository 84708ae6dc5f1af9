#pragma once

#include <concepts>
#include <functional>
#include <string>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/notification.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// A notice with one button. Its texts are localisation keys.
class MessageBox : public SimpleScreen<MessageBox> {
 public:
  enum class ButtonStyle { Pink, Blue };
  struct Desc {
    std::string title, message, buttonLabel = "OK";
    ButtonStyle buttonStyle = ButtonStyle::Pink;
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

  // Raised once, one frame after the box has gone, whatever closed it. Opening a box that is open replaces its content
  // and its listeners.
  Notification<> onClose;

  static void Open(const Desc& desc, std::function<void()> onClose = {});
  // A template so that `Open({"Title", "Text"})` can't be read as a string made from two pointers.
  template <std::convertible_to<std::string> Text>
  static void Open(const Text& text) {
    Open(Desc{"", text});
  }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnHide() override;

 private:
  void Paint(const Desc& desc);

  Ref<Button> okBtn_pink, okBtn_blue, closeBtn, areaCloseBtn;
  Ref<SceneObject> titleRoot;
  Ref<Label> titleLabel, descLabel, buttonLabel1, buttonLabel2;
};

}  // namespace zr
