#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/promise.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// A question with one or two buttons. Its texts are shown unchanged: callers localise them.
class WarningPopup : public SimpleScreen<WarningPopup> {
 public:
  struct Desc {
    std::string title, message, okBtn, cancelBtn;
    Desc Localized() const;  // for a description whose texts are localisation keys
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

  static Ref<WarningPopup> Open(const Desc& desc, std::function<void()> onOK = {},
                                std::function<void()> onCancel = {});
  // True for confirm. Answered exactly once: whatever else closes the popup, or opens it anew, counts as cancel.
  static Promise<bool> AskPlayer(const Desc& desc);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnHide() override;
  void OnDestroyed() override;

 private:
  void Setup(const Desc& desc);
  void Confirm() { Answer(true); }
  void Cancel() { Answer(false); }
  void AnswerSingle();
  void Answer(bool confirmed);
  void Settle(bool confirmed);

  Ref<Button> closeBtn, areaClose, okBtn, cancelBtn, singleOkBtn;
  Ref<Label> titleLabel, messageLabel, okBtnLabel, cancelBtnLabel, singleOkBtnLabel;
  Desc desc;
  std::function<void()> _onOK, _onCancel;
  std::optional<Promise<bool>> _promise;
  int _openings = 0;
};

}  // namespace zr
